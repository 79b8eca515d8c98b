using System.Numerics;
using Larkspur.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public sealed class HintTests : LevelOnScreen
{
    readonly string[] onlyRedMatches = ["gbyb", "rgbg", "yrry", "bgyb"];

    [Fact]
    public void An_idle_player_is_shown_the_same_hint_repeatedly()
    {
        Show(onlyRedMatches);
        int hints = 0;
        EventManager.Listen("TileHint", _ => hints++);
        float interval = Board.ViewLibrary.AnimationSettings.AIHintTime;
        var red = new Int2(0, 1);
        Frames((int)(interval * 60) - 30);
        Assert.Equal((0, new Vector2(0, -1)), (hints, PlaceOf(red)));
        StepUntil(() => hints == 1, seconds: 1 / 60f);
        Frames(10);
        Assert.InRange(PlaceOf(red).Y, -1.5f, -1.05f);                // towards the gap in the red row
        Assert.True(IsLit(red) && IsLit(new(1, 2)) && IsLit(new(2, 2)) && !IsLit(new(3, 2)));
        Frames(120);
        Assert.Equal(new Vector2(0, -1), PlaceOf(red));
        Assert.False(IsLit(red));
        StepUntil(() => hints == 2, seconds: 1 / 60f);
    }

    [Fact]
    public void A_new_hint_is_found_after_each_move()
    {
        Show("gbyb", "rgbg", "yrry", "BBBB", "ugyb", "guuy");
        int hints = 0;
        EventManager.Listen("TileHint", _ => hints++);
        StepUntil(() => hints == 1, seconds: 1 / 60f);
        Frames(10);
        bool isAbove = IsLit(new(1, 2));
        Swipe(0, isAbove ? 1 : 4, 0, isAbove ? 2 : 5);
        StepUntilRest();
        StepUntil(() => hints == 2, seconds: 1 / 60f);
        Frames(10);
        Assert.True(IsLit(new(1, isAbove ? 5 : 2)));
    }

    [Fact]
    public void A_hint_ends_when_the_player_moves_the_tile()
    {
        Show(onlyRedMatches);
        int hints = 0;
        EventManager.Listen("TileHint", _ => hints++);
        StepUntil(() => hints == 1, seconds: 1 / 60f);
        Frames(8);
        Swipe(0, 1, 0, 2);
        StepUntilRest();
        Assert.Equal("...B", RowOf(0));
        for (int x = 0; x < 4; x++) Assert.Equal(new Vector2(x, -3), PlaceOf(new(x, 3)));
    }

    [Fact]
    public void A_hint_for_a_wildcard_moves_only_the_wildcard()
    {
        Show("wgrr", "gybg");
        int hints = 0;
        EventManager.Listen("TileHint", _ => hints++);
        StepUntil(() => hints == 1, seconds: 1 / 60f);
        Frames(10);
        var wildcard = (SceneObject_TileViewData)Board.GetTileViewData(Rules.BoardState.Tiles[0, 0]!, false)!;
        Assert.InRange(wildcard.SceneObject!.Transform.Position.X, 0.05f, 0.5f);
        Assert.Equal(new Vector2(1, 0), PlaceOf(new(1, 0)));
    }

    [Fact]
    public void A_tile_regains_its_size_when_its_tap_hint_is_interrupted()
    {
        Show(onlyRedMatches);
        var tile = Rules.BoardState.Tiles[0, 1]!;
        Board.SetRestricedTileTap(tile);
        StepUntil(() => PictureOf(new(0, 1)).Transform.WorldScale.X > 1.05f, seconds: 1 / 60f);
        Board.SetRestricedTileTap(null);
        ((TweenTransform_TileViewData)Board.GetTileViewData(tile, false)!).EndCurrentAnimation(false);
        Frames(3);
        Assert.Equal(1, PictureOf(new(0, 1)).Transform.WorldScale.X);
    }

    static bool IsLit(Int2 square) =>
        ((StandardColour_TileViewData)Board.GetTileViewData(Rules.BoardState.Tiles[square]!, false)!).SortingGroup!.SortingOrder > 1;
}
