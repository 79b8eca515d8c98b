using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class LevelSectionTests
{
    readonly TextBoard text = new();

    public LevelSectionTests()
    {
        text.With('C', TextBoard.Plain("Collectable", kind => kind.tags.Add(TileTag.GravityCollectable)));
        text.With('B', TextBoard.Plain("Blocker", kind => (kind.canFall, kind.swapType) = (false, TileSwapType.Fixed)));
    }

    [Theory]
    // The section's last row is the eleventh here; on smaller boards it lies below them.
    [InlineData("r/r/r/r/r/r/r/r/r/C/C/r", 2)]
    [InlineData("r/r/r/r/r/r/r/r/C/r/C/r", 1)]
    [InlineData("r/r/r/r/r/r/r/r/r/r/r/C", 1)]
    [InlineData("r/C/C", 2)]
    [InlineData("r/C/r", 0)]
    public void Collectables_count_only_at_the_bottom_of_the_section(string rows, int dropped)
    {
        for (int wanted = 0; wanted <= 3; wanted++)
        {
            var controller = Play(rows, Drop(wanted));
            Assert.Equal(wanted <= dropped, controller.BoardState.ActiveSection.CanProgress(controller));
        }
    }

    [Fact]
    public void Leaving_a_section_clears_the_way_for_its_collectables()
    {
        var controller = Play("rCr/rrr/r.r/rBr/rBr", Drop(0));
        controller.BoardState.Tiles[1, 1]!.State = TileState.Destroyed;
        controller.BoardState.ActiveSection.OnDeactivated(controller);
        Assert.Equal(TileState.Destroyed, controller.BoardState.Tiles[1, 3]!.State);
        Assert.Equal(TileState.AtRest, controller.BoardState.Tiles[1, 4]!.State);
    }

    [Fact]
    public void A_goal_of_a_section_counts_only_while_it_is_in_play()
    {
        var goal = SettingsAsset.Create<CollectColourTiles_Goal>();
        var waits = SettingsAsset.Create<CompleteGoal_Condition>();
        waits.Goal = goal;
        var level = SettingsAsset.Create<Match3Level>("Text");
        var section = new LevelSection(new(-1, -1));
        section.SetConditions(null, waits);
        var board = text.Build("rgb", goals: [goal], sections: [new(new(-1, -1)), section]);
        goal.OnLevelStart(board);
        var controller = new BoardController(level, board, board.Goals);
        Assert.False(goal.Enabled);
        controller.UpdateBoard();
        Assert.Same(section, board.ActiveSection);
        Assert.True(goal.Enabled);

        var copy = board.Clone();
        var copied = Assert.IsType<CompleteGoal_Condition>(Assert.Single(copy.ActiveSection.ProgressionConditions));
        Assert.Same(copy.Goals[0], copied.Goal);
        Assert.NotSame(goal, copied.Goal);
    }

    BoardController Play(string rows, SectionProgressionCondition condition)
    {
        var section = new LevelSection(new(rows.Contains('B') ? -1 : 0, rows.Contains('B') ? -1 : 0));
        section.SetConditions(condition);
        var board = text.Build(rows.Replace('/', '\n'), sections: [section]);
        return new(SettingsAsset.Create<Match3Level>("Text"), board, board.Goals);
    }

    static DropGravityCollectable_Condition Drop(int count)
    {
        var condition = SettingsAsset.Create<DropGravityCollectable_Condition>();
        condition.dropCount = count;
        return condition;
    }
}
