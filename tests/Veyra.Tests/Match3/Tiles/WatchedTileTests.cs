using Larkspur.Events;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

/// <summary>Pieces on a board with a slow view, and what copies make of its animations.</summary>
public sealed class WatchedTileTests : GameTest
{
    readonly PieceBoard pieces = new();
    readonly List<string> heard = [];

    public WatchedTileTests()
    {
        ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
        EventManager.Listen<Au_Match3TileBaseEvent>((_, cue) => heard.Add($"{cue.itemId} {cue.action}"));
        EventManager.Listen<Match3ItemClearedEvent>((_, cleared) => heard.Add(cleared.ItemId));
        EventManager.Listen<TileCollectedEvent>((_, _) => heard.Add("collected"));
    }

    /// <summary>Copies make the same change at once, on their own pieces and silently; the original keeps waiting.</summary>
    [Theory]
    [InlineData("AJJJ", 0, AnimationType.AssistTileTrigger, "....",
        "TileArchetype_Assist TileArchetype_Jelly TileArchetype_Jelly TileArchetype_Jelly")]
    [InlineData("AJJJ", 0, AnimationType.AssistTileTarget, "....",
        "TileArchetype_Assist TileArchetype_Jelly TileArchetype_Jelly TileArchetype_Jelly")]
    [InlineData("Rbgb", 0, AnimationType.TileReplace, "R...", "")]
    [InlineData("TJ", 1, AnimationType.TurnBombExplode, ".J", "TurnBomb Explode")]
    public void A_change_that_is_still_being_animated_is_completed_at_once_on_a_copy(
        string rows, int turns, AnimationType slow, string after, string events)
    {
        var view = new SlowView(slow);
        var board = pieces.With('T', "Red/3").Build(rows, view: view);
        pieces.Settle(board);
        if (turns > 0) for (int i = 0; i < 3; i++) EndTurn(board);
        else for (int i = 0; i < 3; i++) board.Damage(Int2.Zero, 1);
        Assert.True(view.Running > 0);
        heard.RemoveAll(cue => cue.Contains("Countdown"));
        string[] before = [.. heard];
        for (int i = 0; i < 6; i++) board.Tick();
        Assert.False(board.AtRest);

        int code = board.LayoutHashCode;
        var copy = board.Clone();
        string result = pieces.Settle(copy);
        Assert.Equal(after, result);
        Assert.All(copy.AllTiles, tile => Assert.False(tile.Frozen || tile.Invincible || !tile.CanMatch));
        Assert.Equal(code, board.LayoutHashCode);
        Assert.Equal(before, heard);

        view.End();
        Assert.Equal(after, pieces.Settle(board));
        Assert.Equal(events, string.Join(' ', heard.Order()));
    }

    /// <summary>Indestructible pieces report hits too, whether from a match beside them or from a bomb.</summary>
    [Fact]
    public void A_match_beside_a_piece_fires_the_same_sound_cue_as_a_hit()
    {
        EventManager.Listen("MixingPot_Damaged", _ => heard.Add("filled"));
        var board = pieces.Build("Rggg/bybr", view: new SlowView(AnimationType.TileReplace));
        board.Clone().Tick();
        Assert.Empty(heard);
        pieces.Settle(board);
        Assert.Equal(["filled"], heard);
        board.Damage(Int2.Zero, 1);
        Assert.Equal(["filled", "filled"], heard);
    }

    /// <summary>Two flights that aim at one piece leave it as they found it.</summary>
    [Fact]
    public void A_piece_targeted_by_two_flights_is_released_when_the_last_one_ends()
    {
        var view = new SlowView(AnimationType.AssistTileTarget);
        var board = pieces.Build("A#F#A", view: view);
        pieces.Settle(board);
        for (int i = 0; i < 3; i++) board.Damage(new(0, 0), 1);
        for (int i = 0; i < 3; i++) board.Damage(new(4, 0), 1);
        var target = board.Tiles[2, 0]!;
        Assert.True(target is { Frozen: true, CanMatch: false });
        for (int i = 0; i < 5 && view.Running > 0; i++) view.End();
        pieces.Settle(board);
        Assert.True(target is { Frozen: false, CanMatch: true });
        Assert.Contains("collected", heard);
    }

    [Fact]
    public void A_mixing_pot_with_a_missing_colour_is_reported_and_the_board_plays_on()
    {
        var factory = (MixingPot_TileFactory)pieces['R'].Copy();
        var kind = (MixingPot_TileArchetype)factory.tileArchetype!.Copy();
        kind.colourTileFactories.Clear();
        factory.tileArchetype = kind;
        var board = new TextBoard().With('R', factory).Build("Rbg");
        board.TickUntilRest(false, 50);
        for (int i = 0; i < 3; i++) board.Damage(Int2.Zero, 1);
        board.TickUntilRest(false, 50);
        Assert.True(board.AtRest);
        Assert.All(board.AllTiles, tile => Assert.False(tile.Frozen || tile.Invincible));
        Assert.Contains(Log, line => line.Message.Contains("No StandardColour_TileFactory set on MixingPot_TileArchetype for colour: Red"));
    }

    [Fact]
    public void A_wildcard_match_clears_only_after_its_colour_has_been_shown()
    {
        var view = new SlowView(AnimationType.WildcardMatched);
        var board = pieces.Build("wgrr", view: view);
        pieces.Settle(board);
        var controller = new BoardController(SettingsAsset.Create<Match3Level>("Swap"), board, board.Goals);
        Assert.True(controller.SwapTiles(new TileSwap(board.Tiles[0, 0]!, board.Tiles[1, 0]!)));
        for (int i = 0; i < 6; i++) board.Tick();
        Assert.Equal(4, board.AllTiles.Count());
        Assert.Equal("g...", pieces.Settle(board.Clone()));
        view.End();
        Assert.Equal("g...", pieces.Settle(board));
    }

    [Fact]
    public void Collecting_a_collectible_fires_its_events_only_once()
    {
        var board = pieces.Build("e", view: new SlowView());
        string[] expected = ["TileArchetype_GravityCollectible", "GravityCollectable Collected"];
        var copy = board.Clone();
        pieces.Settle(copy);
        Assert.Empty(heard);
        pieces.Settle(board);
        Assert.Equal(expected, heard);
    }

    static void EndTurn(BoardState board)
    {
        board.QueueOnTurnCallbacks = true;
        for (int i = 0; i < 4; i++) board.Tick();
    }
}
