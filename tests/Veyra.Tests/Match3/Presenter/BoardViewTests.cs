using System.Numerics;
using Larkspur.Events;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public sealed class BoardViewTests : LevelOnScreen
{
    [Fact]
    public void A_resting_board_allocates_nothing()
    {
        Show("gbyb", "rgbg", "yrry", "bgyb");
        Frames(60);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames(60);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 0);
    }

    /// <summary>A column of four falls by one square: no tile stops on the way or falls behind.</summary>
    [Fact]
    public void A_column_falls_smoothly_and_lands_in_place()
    {
        Show("gbyb", "bgrg", "ybgy", "gygb", "bgyr", "yrry", "rgyb".Replace("rg", "gb"));
        Swipe(3, 4, 3, 5);
        var top = Rules.BoardState.Tiles[3, 0]!;
        var view = (TweenTransform_TileViewData)Board.GetTileViewData(top, false)!;
        StepUntil(() => view.Falling, seconds: 1 / 60f);
        float last = view.Position.Y;
        while (view.Falling)
        {
            Frames(1);
            Assert.True(view.Position.Y < last || !view.Falling, $"It halts at {view.Position.Y}.");
            last = view.Position.Y;
        }
        StepUntilRest();
        Frames(20);
        Assert.Equal(new Vector2(top.Position.X, -top.Position.Y), view.Position);
        Assert.Equal(Vector2.One, view.Scale);
    }

    [Fact]
    public void The_board_ignores_events_after_its_level_has_ended()
    {
        Show("gbyb", "rgbg", "yrry", "bgyb");
        Level.EndLevel();
        EventManager.Fire(this, new GravitySwapEvent());
        Frames(5);
        Assert.Null(Level.BoardUI);
        Assert.DoesNotContain(Log, line => line.Kind is LogKind.Error or LogKind.Exception);
    }
}
