using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class BoardControllerTests
{
    readonly TextBoard text = new();

    [Theory]
    [InlineData(20, 0.125f, 22)]
    [InlineData(4, 0.875f, 8)]
    [InlineData(20, -1.5f, 1)]
    public void The_difficulty_modifier_changes_the_number_of_turns(int turns, float modifier, int expected) =>
        Assert.Equal(expected, new BoardController(LevelOf("rgb/gbr/rgb/bbg", turns), new HiddenBoardView(), 1, modifier).TurnsRemaining);

    [Fact]
    public void A_swap_without_a_match_is_undone_without_using_a_turn_or_being_recorded()
    {
        var controller = Start("rgb/gbr/rgb/bbg");
        var recording = controller.EnableRecording(false);
        int before = controller.BoardState.LayoutHashCode;
        Assert.False(controller.SwapTiles(Swap(controller, 0, 0, 1, 0)));
        Assert.Equal((before, 5, ""), (controller.BoardState.LayoutHashCode, controller.TurnsRemaining, recording.ToString(false)));
        Assert.False(controller.SwapTiles(new TileSwap(controller.BoardState.Tiles[0, 0]!, new Int2(2, 2))));
        Assert.Equal("", recording.ToString(false));
    }

    [Fact]
    public void A_matching_swap_uses_a_turn_advances_the_goal_and_is_recorded()
    {
        var controller = Start("rgb/gbr/rgb/bbg");
        var recording = controller.EnableRecording(false);
        Assert.True(controller.SwapTiles(Swap(controller, 2, 2, 2, 3)));
        Assert.Equal((4, 2), (controller.TurnsRemaining, controller.GoalPiecesRemaining));
        while (!controller.BoardState.AtRest) controller.UpdateBoard();
        Assert.Equal(1, controller.CurrentCombo);
        Assert.StartsWith("Level: Test\nSeed: 1\nResult: InProgress\n", recording.ToString());
        Assert.StartsWith(" r, g, b/", recording.ToString(false));
        Assert.Contains("/ - (2,2)-(2,3)\n", recording.ToString(false));
    }

    [Fact]
    public void A_level_is_won_when_its_goals_are_met_and_lost_when_turns_run_out()
    {
        var controller = Start("rgb/gbr/rgb/bbg", 1);
        Assert.Equal(Match3GameState.InProgress, controller.GameState);
        controller.SetRemainingTurns(0);
        Assert.Equal(Match3GameState.GameLost, controller.GameState);
        controller.Goals[0].InstantlyCompleteGoal();
        Assert.Equal(Match3GameState.GameWon, controller.GameState);
        Assert.Equal(0, controller.Clone().TurnsRemaining);
        controller.AddTurns(3);
        Assert.Equal(3, controller.TurnsRemaining);
    }

    [Fact]
    public void Playing_on_a_copied_board_leaves_the_original_unchanged()
    {
        var controller = Start("rgb/gbr/rgb/bbg");
        int before = controller.BoardState.LayoutHashCode;
        var copy = controller.Clone();
        Assert.True(copy.SwapTiles(Swap(copy, 2, 2, 2, 3)));
        Assert.Equal((before, 5, 5, 2),
            (controller.BoardState.LayoutHashCode, controller.TurnsRemaining, controller.GoalPiecesRemaining, copy.GoalPiecesRemaining));
    }

    [Fact]
    public void Boosters_take_the_place_of_gems_that_no_goal_needs()
    {
        text.With('B', TextBoard.Plain("Booster"));
        var library = SettingsAsset.Create<BoosterTileLibrary>();
        library.firecrackerTileFactory = [text['B']];
        var controller = Start("rgb/gbr/rgb/bbg");
        var planned = new Dictionary<Int2, BoosterType>();
        while (controller.AttemptToAddTileToReplacementList(BoosterType.Homing, planned, false)) { }
        Assert.Equal(7, planned.Count);
        Assert.DoesNotContain(planned.Keys, place => controller.BoardState.Tiles[place] is StandardColour_Tile { Colour: TileColour.Blue });
        controller.ReplaceTiles(planned, library, false);
        controller.UpdateBoard();
        Assert.Equal("BBb/BbB/BBb/bbB", text.Write(controller.BoardState).Replace('\n', '/'));
        Assert.Throws<InvalidOperationException>(() => library.GetBoosterTileFactory(BoosterType.Stapler));
    }

    [Fact]
    public void A_piece_that_does_not_fit_the_board_is_reported_with_its_position()
    {
        var level = LevelOf("rgb/gbr/rgb/bbg", 5);
        level.Tiles[2].Tile = TextBoard.Plain("Sofa", size: new Int2(2, 2));
        var error = Assert.Throws<InvalidOperationException>(() => new BoardController(level, new HiddenBoardView()));
        Assert.Contains("Sofa at (2, 0) covers 2 x 2 squares", error.Message);
    }

    BoardController Start(string rows, int turns = 5) => new(LevelOf(rows, turns), new HiddenBoardView(), 1);

    /// <summary>A level with a goal of five blue gems, and no refills.</summary>
    Match3Level LevelOf(string rows, int turns)
    {
        string[] lines = rows.Split('/');
        var level = SettingsAsset.Create<Match3Level>("Test");
        level.TurnCount = turns;
        level.Goals = [new CollectColourTiles_Goal { targetTiles = [new(TileColour.Blue, 5)] }];
        level.Tiles = [.. lines.SelectMany((line, y) => line.Select((letter,
            x) => new Match3Level.LevelTile { Position = new(x, lines.Length - 1 - y), Tile = text[letter] }))];
        level.Cells = [.. level.Tiles.Select(tile => new Match3Level.LevelCell { Position = new(tile.Position, 0), Cell = text.Floor })];
        return level;
    }

    static TileSwap Swap(BoardController controller, int x, int y, int otherX, int otherY) =>
        new(controller.BoardState.Tiles[x, y]!, controller.BoardState.Tiles[otherX, otherY]!);
}
