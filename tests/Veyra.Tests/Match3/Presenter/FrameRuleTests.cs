using Veyra.Match3;

namespace Veyra.Tests.Match3;

public sealed class FrameRuleTests
{
    [Theory]
    [InlineData(Neighbours.S, FramePiece.Edge, 0, false)]
    [InlineData(Neighbours.W, FramePiece.Edge, 270, false)]
    [InlineData(Neighbours.SE, FramePiece.OuterCorner, 90, false)]
    [InlineData(Neighbours.W | Neighbours.S, FramePiece.InnerCorner, 0, false)]
    [InlineData(Neighbours.W | Neighbours.S | Neighbours.NE, FramePiece.InnerCornerOuterCorner, 0, false)]
    [InlineData(Neighbours.S | Neighbours.NW | Neighbours.NE, FramePiece.EdgeTwoCorners, 0, false)]
    [InlineData(Neighbours.S | Neighbours.NE, FramePiece.EdgeOneCorner, 0, true)]
    [InlineData(Neighbours.W | Neighbours.N | Neighbours.S, FramePiece.HoleOneOpening, 90, false)]
    [InlineData(Neighbours.Sides | Neighbours.NE, FramePiece.Hole, 0, false)]
    [InlineData(Neighbours.Diagonals, FramePiece.FourOuterCorner, 0, false)]
    [InlineData(Neighbours.N | Neighbours.S, FramePiece.FacingEdges, 0, false)]
    internal void The_board_frame_fits_the_neighbouring_squares(Neighbours playable, FramePiece piece, int rotation, bool mirrored)
    {
        var rule = FrameRule.Find(playable)!.Value;
        Assert.Equal((piece, rotation, mirrored), (rule.Piece, rule.Rotation, rule.IsMirrored));
    }

    /// <summary>An empty square gets a picture for any combination of neighbours but none.</summary>
    [Fact]
    public void Every_empty_square_beside_the_board_gets_a_frame_piece()
    {
        for (int playable = 1; playable < 256; playable++) Assert.NotNull(FrameRule.Find((Neighbours)playable));
        Assert.Null(FrameRule.Find(Neighbours.None));
    }
}
