namespace Veyra.Tests.Match3;

public class ConveyorBeltTests
{
    readonly TextBoard text = new TextBoard().WithGameCells();

    [Theory]
    [InlineData("a loop", "rg/by", ">v/^<", "br/yg")]
    [InlineData("a gap moves along, and what comes to stand above it falls", "r./by", ">v/^<", "b./yr")]
    [InlineData("two loops", "rgrg/byby", ">v>v/^<^<", "brbr/ygyg")]
    [InlineData("no loop", "rgb", ">>.", "rgb")]
    [InlineData("off the board", "rgb", ">>>", "rgb")]
    [InlineData("through teleports", "r___g_/______", ">:.;>~/=.....", "g___r_/______")]
    public void Conveyor_belts_move_tiles_once_per_move_and_only_in_closed_loops(string what, string rows, string belts, string moved)
    {
        var board = text.Build(rows, [belts]);
        board.TickUntilRest(false, 60);
        var copy = board.Clone();
        board.RestAfterMove();
        Assert.True(moved.Replace('_', '.') == text.Write(board).Replace('\n', '/'), $"{what}: {text.Write(board)}");
        Assert.Equal(rows.Replace('_', '.'), text.Write(copy).Replace('\n', '/'));
        copy.RestAfterMove();
        Assert.Equal(board.LayoutHashCode, copy.LayoutHashCode);
    }

    [Fact]
    public void A_conveyor_loop_that_does_not_return_to_its_start_is_reported()
    {
        var board = text.Build("rgb/_yr", [">>v/.^<"]);
        board.TickUntilRest(false, 60);
        board.Moves.LogMoveMade();
        Assert.Equal("Invalid conveyor loop layout, check near cell (1, 0)", Assert.Throws<InvalidOperationException>(board.Tick).Message);
    }
}
