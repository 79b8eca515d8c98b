using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class PortalTests
{
    readonly TextBoard text = new TextBoard().WithGameCells();

    [Theory]
    [InlineData("to the receiver", "r#/①./#./..", "../../../.❶", ".#/../#./.r")]
    [InlineData("and on", "r#/①./#./..", "../.❶/../..", ".#/../#./.r")]
    [InlineData("to the first of two", "r##/①#./#.#", ".../..❶/.❶.", ".##/.#./#r#")]
    [InlineData("without a receiver straight down", "r/①/.", "././❷", "././r")]
    [InlineData("no more than there is room for", "r#/g#/①#/#.", "../../../.❶", ".#/r#/.#/#g")]
    public void Tiles_fall_through_portals_to_the_matching_receiver(string what, string rows, string receivers, string settled)
    {
        var board = text.Build(rows, [receivers]);
        for (int tick = 0; tick < 20 && (tick == 0 || !board.AtRest); tick++)
        {
            // Also a copy made in mid-fall.
            var copy = board.Clone();
            copy.Tick();
            board.Tick();
            Assert.Equal(board.LayoutHashCode, copy.LayoutHashCode);
        }
        Assert.True(board.AtRest, what);
        Assert.Equal(settled, text.Write(board).Replace('\n', '/'));
    }

    [Fact]
    public void A_portal_on_a_copied_board_leads_to_the_receiver_on_the_copy()
    {
        var board = text.Build("①.", [".❶"]);
        board.Tick();
        var copy = board.Clone();
        Assert.Same(copy.Cells[1, 0, 1], ((Portal_Cell)copy.Cells[0, 0, 0]!).ReceiverCell);
        Assert.Equal("P1", copy.Cells[0, 0, 0]!.CellArchetype.GetItemCode(copy.Cells[0, 0, 0]!));
    }
}
