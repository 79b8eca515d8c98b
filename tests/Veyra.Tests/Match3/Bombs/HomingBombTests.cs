using Veyra.Match3;

namespace Veyra.Tests.Match3.Bombs;

public class HomingBombTests
{
    readonly BombBoard bombs = new();
    readonly FlightView view = new();

    [Fact]
    public void Homing_bombs_choose_different_targets_and_the_board_waits_for_them()
    {
        var board = bombs.Build("h22T222/2222222/h22222T", goals: [bombs.GoalOf('T', 2)], view: view);
        bombs.Explode(board, new(0, 0));
        bombs.Explode(board, new(0, 2));
        Assert.Equal([new(3, 0), new(6, 2)], board.MarkedHomingPositions.Select(target => target.TargetPos)
            .Order(Comparer<Int2>.Create((a, b) => a.X - b.X)));
        board.TickUntilRest(true, 20);
        Assert.False(board.AtRest);
        view.LandAll();
        Assert.Equal(".!2*222/.222222/.!2222*", bombs.Show(board));
        board.TickUntilRest(true, 20);
        Assert.True(board.AtRest);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Two_homing_bombs_never_choose_the_same_one_of_two_targets(bool carryRockets)
    {
        for (uint seed = 1; seed <= 20; seed++)
        {
            var board = bombs.Build("h|2#T#T#2|h", goals: [bombs.GoalOf('T', 2)], view: view, seed: seed);
            bombs.Explode(board, new(0, 0), carryRockets ? new Int2(1, 0) : null);
            bombs.Explode(board, new(10, 0), carryRockets ? new Int2(9, 0) : null);
            Assert.Equal([4, 6], board.MarkedHomingPositions.Select(target => target.TargetPos.X).Order());
        }
    }

    /// <summary>The bomb that it is swapped with absorbs the hits on its square, so only a listener there can count them.</summary>
    [Fact]
    public void A_homing_bomb_swapped_with_a_rocket_hits_the_rockets_square_twice_and_others_once()
    {
        var board = bombs.Build("2h-####/######T", goals: [bombs.GoalOf('T', 1)], view: view);
        var hit = new List<Int2>();
        board.PositionDamaged += hit.Add;
        bombs.Explode(board, new(1, 0), new(2, 0));
        Assert.Equal((1, 2), (hit.Count(square => square == new Int2(0, 0)), hit.Count(square => square == new Int2(2, 0))));
    }

    [Fact]
    public void A_homing_bomb_picks_and_follows_a_new_target_when_its_own_is_no_longer_needed()
    {
        var board = bombs.Build("h#T#2#.", goals: [bombs.GoalOf('T', 1), bombs.GoalOf('2', 1)], view: view);
        var bomb = (Bomb_Tile)board.Tiles[0, 0]!;
        bombs.Explode(board, Int2.Zero);
        Assert.Null(BombDamage.UpdateHomingBombTarget(bomb, 1, board));
        var first = BombDamage.UpdateHomingBombTarget(bomb, 0, board)!;
        Assert.Same(board.MarkedHomingPositions.Single(), first);
        board.Goals.Single(goal => goal.TileRequired(first.TargetTile!)).InstantlyCompleteGoal();
        var second = BombDamage.UpdateHomingBombTarget(bomb, 0, board)!;
        Assert.NotSame(first.TargetTile, second.TargetTile);
        Assert.Same(board.MarkedHomingPositions.Single(), second);

        var target = second.TargetTile!;
        (board.Tiles[target.Position], board.Tiles[6, 0]) = (null, target);
        target.Position = new(6, 0);
        int health = target.Health;
        view.LandAll();
        Assert.Equal(health - 1, target.Health);
        // A view that asks again after the landing reserves nothing.
        foreach (var goal in board.Goals) goal.InstantlyCompleteGoal();
        BombDamage.UpdateHomingBombTarget(bomb, 0, board);
        Assert.Empty(board.MarkedHomingPositions);
    }

    [Fact]
    public void Two_homing_bombs_aimed_at_one_square_reserve_it_twice()
    {
        var board = bombs.Build("hrh", view: view);
        bombs.Explode(board, Int2.Zero);
        bombs.Explode(board, new(2, 0));
        Assert.Equal(2, board.MarkedHomingPositions.Count);
        view.Land(0);
        Assert.Single(board.MarkedHomingPositions);
        view.Land(1);
        Assert.Empty(board.MarkedHomingPositions);
    }

    /// <summary>Anything in flight lands on the copy at once, on the copy's own pieces.</summary>
    [Theory]
    [InlineData("h2T2222/2222222", false)]
    [InlineData("hhT2222/2222222", true)]
    [InlineData("h-T2222/2222222", true)]
    [InlineData("hlT2222/2222222", true)]
    public void A_board_copied_during_a_homing_flight_comes_to_rest(string rows, bool combined)
    {
        var board = bombs.Build(rows, goals: [bombs.GoalOf('T', 1)], view: view);
        bombs.Explode(board, Int2.Zero, combined ? new Int2(1, 0) : null);
        // First with the bomb still on the board, then without it.
        for (int ticks = 0; ticks < 8; ticks++)
        {
            string before = bombs.Show(board);
            var copy = board.Clone();
            copy.TickUntilRest(false, 50);
            Assert.True(copy.AtRest);
            Assert.DoesNotContain('T', bombs.Show(copy));
            Assert.Equal(before, bombs.Show(board));
            Assert.NotEmpty(board.MarkedHomingPositions);
            board.Tick();
        }
        view.LandAll();
        board.TickUntilRest(true, 50);
        Assert.True(board.AtRest);
        Assert.DoesNotContain('T', bombs.Show(board));
    }

    /// <summary>Finishes every animation at once except flights, which land when the test says so.</summary>
    sealed class FlightView : IBoardView
    {
        readonly List<TaskCompletionSource> flights = [];

        public bool AnimationsEnabled { get; set; } = true;

        public IAnimationSettings AnimationSettings { get; } = new HiddenBoardView().AnimationSettings;

        public Task RunAnimation(TileAnimationEvent request)
        {
            if (request.Type is not (AnimationType.HomingBomb or AnimationType.HomingBombNewFlyout)) return Task.CompletedTask;
            flights.Add(new());
            return flights[^1].Task;
        }

        public Task RunAnimation(CellAnimationEvent request) => Task.CompletedTask;

        public Task RunAnimation(BoardAnimationEvent request) => Task.CompletedTask;

        public void Land(int flight) => flights[flight].SetResult();

        public void LandAll() => flights.ForEach(flight => flight.TrySetResult());
    }
}
