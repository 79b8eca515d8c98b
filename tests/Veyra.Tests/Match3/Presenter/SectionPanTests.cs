using Larkspur.GameFramework;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public sealed class SectionPanTests : LevelOnScreen
{
    [Fact]
    public void The_camera_pans_to_the_next_section_and_blocks_moves_meanwhile()
    {
        string[] first = ["gbyo", "rgbg", "yrry", "bgyb", "yogb", "gbyo", "yogb", "gbyo", "yogb"], second =
            ["gbyo", "rgbg", "yrry", "bgyb", "yogb", "gbyo"];
        Show(new DrawnLevel
        {
            board = [.. first, .. second], refills = false, TurnCount = 10,
            sections = [new() { goals = new() { ["r"] = "3" } }, new() { row = 9, goals = new() { ["r"] = "9" } }],
        });
        var camera = Camera.Main!.Transform;
        Assert.Equal((1.5f, -4f), (camera.Position.X, camera.Position.Y));
        Swipe(0, 1, 0, 2);
        StepUntil(() => Rules.BoardState.IsLastSection, seconds: 1 / 60f);
        Frames(50);
        Assert.Equal(-4, camera.Position.Y);            // a pause to see what was done
        Frames(40);
        Assert.InRange(camera.Position.Y, -11.4f, -4.1f);
        Swipe(0, 10, 0, 11);
        Assert.Equal(9, Rules.TurnsRemaining);
        Frames(60);
        Assert.Equal(-11.5f, camera.Position.Y, 3);
        Swipe(0, 10, 0, 11);
        StepUntilRest();
        Assert.Equal(8, Rules.TurnsRemaining);
    }

    [Fact]
    public void A_tile_becomes_a_bomb_when_no_move_is_possible()
    {
        Show("gbyb", "rgbg", "yrry", "bgyb");
        Service.Get<Match3InvalidStateRecoveryService>().RecoverNoPossibleMovesState();
        StepUntil(() => Rules.BoardState.AllTiles.Any(tile => tile is Bomb_Tile));
        Assert.Equal(1, Rules.BoardState.Moves.NoMovesRecoveryCount);
    }
}
