using Veyra.Match3;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Tests.Match3;

public class GoalTests
{
    readonly TextBoard text = new();

    [Fact]
    public void Tiles_count_towards_goals_on_removal_or_on_every_hit_depending_on_their_kind()
    {
        var box = TextBoard.Plain("Box", health: 2);
        var safe = TextBoard.Plain("Safe", kind => (kind.collectGoalWhenRemoved, kind.collectGoalWhenDamaged) = (false, true), health: 3);
        var goal =
            new CollectTiles_Goal { targetTiles = [new(box.tileArchetype, 5), new(safe.tileArchetype, 5), new(box.tileArchetype, 8)] };
        var board = text.With('B', box).With('S', safe).Build("BS", goals: [goal]);
        Assert.Throws<InvalidOperationException>(() => goal.GetTargets());
        goal.OnLevelStart(board);
        board.TileDamaged += goal.OnTileDamaged;
        board.TileDestroyed += goal.OnTileDestroyed;
        foreach (int hit in new[] { 1, 2, 3 })
        {
            board.Tiles[0, 0]?.Damage(1, board);
            board.Tiles[1, 0]?.Damage(1, board);
        }
        board.Tick();
        board.Tick();
        Assert.Equal([(8, 1), (5, 3)], goal.GetTargets().Select(target => (target.TargetCount, target.CurrentCount)));
        Assert.Equal(9, goal.GoalPiecesRemaining);

        var copy = (CollectTiles_Goal)goal.Clone();
        copy.GetTargets()[0].CurrentCount = 8;
        Assert.Equal((1, copy), (goal.GetTargets()[0].CurrentCount, copy.GetTargets()[0].Goal));
    }

    [Fact]
    public void A_held_gem_does_not_count_towards_a_goal()
    {
        var goal = new CollectColourTiles_Goal { targetTiles = [new(TileColour.Red, 2)] };
        var board = text.Build("rrg", goals: [goal]);
        goal.OnLevelStart(board);
        board.Tiles[0, 0]!.GoalCollectable = false;
        foreach (var tile in board.AllTiles) goal.CollectTile(tile);
        Assert.Equal(1, goal.GoalPiecesRemaining);
        Assert.Equal([new GoalDestroyInfo(new(0, 0), 0), new GoalDestroyInfo(new(1, 0), 0)], goal.GetGoalPositions(board));
        goal.Enabled = false;
        Assert.Empty(goal.GetGoalPositions(board));
        Assert.False(goal.TileRequired(board.Tiles[1, 0]!));
        Assert.False(goal.GoalCompete());
    }

    [Fact]
    public void Goal_distances_are_measured_from_the_pieces_on_the_board()
    {
        var box = TextBoard.Plain("Box");
        var carpet = TextBoard.PlainCell("Carpet", kind => kind.collectGoalWhenDamaged = kind.takesDamage = true);
        var tiles = new CollectTiles_Goal { targetTiles = [new(box.tileArchetype, 3)] };
        var cells = new CollectCells_Goal { targetCells = [new(carpet.cellArchetype, 1)] };
        text.With('B', box).With('c', carpet);
        var board = text.Build("BB", layers: ["c."]);
        tiles.OnLevelStart(board);
        cells.OnLevelStart(board);
        Assert.Equal((2, 1), (tiles.GoalDistance(board), cells.GoalDistance(board)));
        Assert.Equal(3, tiles.GoalDistance(text.Build("rr")));
        cells.CollectCell(board.Cells[0, 0, 1]!);
        Assert.True(cells.GoalCompete());
        Assert.Equal(1, cells.GoalDistance(board));
    }

    [Theory]
    [InlineData(ContributionType.Standard, 12, "Required count mismatch, goal is (Red: x10) but found (Red: x12) on map")]
    [InlineData(ContributionType.MoreThanNeeded, 12, "")]
    [InlineData(ContributionType.MoreThanNeeded, 8,
        "Required count mismatch, goal is (Red: x10) but found (Red: x8) on map|Goal target is impossible! (Red: x10)")]
    [InlineData(ContributionType.Infinite, 8, "")]
    [InlineData(ContributionType.Infinite, 0,
        "Required goal mismatch, goal is (Red: x10) but none were found on the map!|Goal target is impossible! (Red: x10)")]
    public void Goals_are_compared_with_what_the_level_delivers(ContributionType type, int delivered, string expected)
    {
        var goal = new CollectColourTiles_Goal { targetTiles = [new(TileColour.Red, 10)] };
        var potential = new CollectColourTiles_Goal();
        if (delivered > 0) potential.AddToGoal(text['r'], delivered);
        var errors = new List<string>();
        Assert.Equal(expected == "", goal.ValidateAgainst([goal], new(potential, type), false, true, errors, false));
        Assert.Equal(expected, string.Join('|', errors));
    }
}
