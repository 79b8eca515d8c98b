using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public sealed class PlayingTests : LevelOnScreen
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_matching_swap_can_be_made_by_swiping_or_tapping(bool taps)
    {
        Show("gbyb", "rgbg", "yrry", "bgyb");
        User.SecondaryData.Match3TapControlScheme = taps;
        int moves = 0;
        Board.MoveMade += () => moves++;
        if (taps)
        {
            Tap(0, 1);
            Tap(0, 2);
        }
        else Swipe(0, 1, 0, 2);
        StepUntilRest();
        Assert.Equal(("...B", 1, 9), (RowOf(0), moves, Rules.TurnsRemaining));
        Assert.Equal(new Vector2(0, -1), PlaceOf(new(0, 1)));
    }

    [Fact]
    public void Tapping_a_box_does_not_block_the_selection_of_its_neighbours()
    {
        Show("1byb", "rgbg", "yrry", "bgyb");
        User.SecondaryData.Match3TapControlScheme = true;
        Tap(0, 0);
        Tap(0, 1);
        Tap(0, 2);
        StepUntilRest();
        Assert.Equal(9, Rules.TurnsRemaining);
    }

    [Fact]
    public void A_refused_swap_goes_back_and_costs_nothing()
    {
        Show("gbyb", "rgbg", "yrry", "bgyb");
        Swipe(2, 0, 3, 0);
        Frames(4);
        Assert.InRange(PlaceOf(new(2, 0)).X, 2.2f, 3);
        StepUntilRest();
        Assert.Equal(("GBYB", 10, new Vector2(2, 0)), (RowOf(0), Rules.TurnsRemaining, PlaceOf(new(2, 0))));
    }

    [Fact]
    public void A_swap_is_undone_if_its_gem_becomes_a_bomb_meanwhile()
    {
        Show("gbyb", "rgbg", "yrry", "bgyb");
        PointAt(0, 1);
        InputFeed.PressPointer();
        Frames(2);
        PointAt(0, 2);
        Frames(2);
        var library = Service.Get<Match3BoosterService>().BoosterTileLibrary;
        Rules.ReplaceTiles(new Dictionary<Int2, BoosterType> { [new(0, 1)] = BoosterType.Bomb }, library, true);
        StepUntilRest();
        Assert.Equal((".GBG", "YRRY", 10, new Vector2(0, -2)), (RowOf(1), RowOf(2), Rules.TurnsRemaining, PlaceOf(new(0, 2))));
        Assert.Empty(Log.FindAll(line => line.Kind > LogKind.Warning));
    }

    [Fact]
    public void A_pointer_that_leaves_the_window_makes_no_move()
    {
        Show("rgrr", "gbyb", "byby", "ybgy");
        PointAt(1, 0);
        InputFeed.PressPointer();
        Frames(2);
        InputFeed.MovePointer(new(-50, 500));           // the default value would be the top left square
        Frames(2);
        InputFeed.ReleasePointer();
        Frames(20);
        Assert.Equal(("RGRR", 10), (RowOf(0), Rules.TurnsRemaining));
    }

    [Fact]
    public void A_board_whose_level_has_ended_shows_no_animations_and_fires_no_events()
    {
        Show("gbyb", "rgbg", "yrry", "bgyb");
        var left = Rules;
        Level.EndLevel();
        Show("gbyb", "rgbg", "yrry", "bgyb");
        int destroyed = 0;
        EventManager.Listen<TileDestroyedEvent>(() => destroyed++);
        var animation = left.BoardView.RunAnimation(new TileAnimationEvent(AnimationType.TileDestroyed, left.BoardState.Tiles[0, 0]!));
        Assert.Equal((true, 0), (animation.IsCompleted, destroyed));
    }
}
