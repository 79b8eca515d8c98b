using System.Text;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class AuthoredLevelTests
{
    /// <summary>Every level of the game and a demonstration of every piece.</summary>
    [Fact]
    public async Task Replaying_a_level_with_the_same_seed_and_moves_gives_the_same_boards()
    {
        _ = GameContent.Folder;
        var demonstrations = await ContentCatalogue.FindLocationsAsync(LevelCheck.DemonstrationLabel, typeof(Match3Level));
        var all = (await ContentCatalogue.FindLocationsAsync(LevelCheck.Label, typeof(Match3Level))).Concat(demonstrations);
        string[] levels = [.. all.Select(location => location.PrimaryKey)];
        var first = new string[levels.Length];
        var second = new string[levels.Length];
        Parallel.For(0, levels.Length, i => first[i] = Play(levels[i]));
        // On other threads, with other objects in memory.
        Parallel.For(0, levels.Length, i => second[^(i + 1)] = Play(levels[^(i + 1)]));
        Assert.Equal(first, second);
    }

    [Fact]
    public void Simulated_games_of_an_unwinnable_level_count_no_wins()
    {
        var level = GameContent.Load<Match3Level>("level_1").Clone();
        level.TurnCount = 1;
        Assert.Empty(LevelTrials.Run(level, 2).CompletedTurnSamples);
    }

    /// <summary>On a resting board, only cells hold tiles, and each holds only the tile on it.</summary>
    static void AssertThatNothingIsHeldForEver(BoardState board, string level)
    {
        foreach (var tile in board.AllTiles)
        {
            bool isFree = tile is { CanSwap: true, CanMatch: true, Invincible: false, GoalCollectable: true } or TurnCase_Tile;
            bool isHeld = board.Cells.At(tile.Position).ToArray()
                .Any(cell => cell is Ice_Cell or Lock_Cell or BrainFog_Cell { FogActive: true });
            Assert.True(isFree || isHeld, $"Nothing lets go of {tile} in {level}.");
        }
    }

    /// <summary>Fingerprints of the board after each of several moves.</summary>
    static string Play(string name)
    {
        const uint Seed = 3;
        Chance.Seed((int)Seed);
        var level = ContentCatalogue.Load<Match3Level>(name);
        var controller = new BoardController(level, new HiddenBoardView(), Seed);
        controller.OnTick += () => TileGridTests.AssertUpToDate(controller.BoardState);
        var search = new Match3AI(controller);
        var boards = new StringBuilder(name);
        for (int move = 0; move < 12; move++)
        {
            int turns = controller.TurnsMade;
            if (search.GetPossibleMove(AIMoveSearchType.Random) is { } found)
            {
                Match3AI.PerformAIMove(controller, found, 1000);
                Assert.True(controller.TurnsMade > turns, $"{name} refuses {found}, which is listed.");
            }
            else controller.BoardState.Moves.ShuffleUntilPossibleMove();
            AssertThatNothingIsHeldForEver(controller.BoardState, name);
            boards.Append($" {controller.BoardState.LayoutHashCode:X8}");
        }
        ContentCatalogue.Release(level);
        return boards.Append($" {controller.BoardState.Random.State} {controller.GoalPiecesRemaining}").ToString();
    }
}
