using Larkspur.Events;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

/// <summary>The events that cells raise, and the animations they wait for while there is a view.</summary>
public sealed class CellEventTests : GameTest
{
    [Fact]
    public void A_lock_frees_its_gem_after_its_animation_and_board_copies_fire_no_events()
    {
        ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
        Step(seconds: 1 / 60f);
        var heard = new List<string>();
        EventManager.Listen("LockDestroyedEvent", _ => heard.Add("opened"));
        EventManager.Listen("ConveyorBeltMove", _ => heard.Add("moved"));
        EventManager.Listen<Match3ItemClearedEvent>((_, cleared) => heard.Add(cleared.ItemId));
        var text = new TextBoard().WithGameCells();
        var board = text.Build("rg/by", ["k./..", ">v/^<"], view: new WatchedView());
        board.TickUntilRest(true, 60);

        var copy = board.Clone();
        copy.Damage(Int2.Zero, 1);
        copy.RestAfterMove();
        Assert.Empty(heard);
        Assert.DoesNotContain(copy.AllTiles, tile => tile.Frozen);

        board.Damage(Int2.Zero, 1);
        Assert.Equal(["opened"], heard);
        for (int tick = 0; tick < 5; tick++) board.Tick();
        Assert.True(board.Tiles[0, 0]!.Frozen && !board.AtRest);
        Assert.False(board.Clone().Tiles[0, 0]!.Frozen);
        StepUntil(() => !board.Tiles[0, 0]!.Frozen, 10);
        Assert.False(board.AtRest);
        board.Moves.LogMoveMade();
        board.TickUntilRest(true, 60);
        Assert.Equal(["opened", "moved"], heard);
    }

    /// <summary>Finishes every animation at once, but has the real timings, which a lock waits for.</summary>
    sealed class WatchedView : IBoardView
    {
        public bool AnimationsEnabled { get; set; } = true;

        public IAnimationSettings AnimationSettings { get; } = GameContent.Load<AnimationSettings>("settings/match3/animation");

        public Task RunAnimation(TileAnimationEvent request) => Task.CompletedTask;

        public Task RunAnimation(CellAnimationEvent request) => Task.CompletedTask;

        public Task RunAnimation(BoardAnimationEvent request) => Task.CompletedTask;
    }
}
