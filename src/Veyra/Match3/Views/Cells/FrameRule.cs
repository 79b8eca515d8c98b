using static Veyra.Match3.Neighbours;

namespace Veyra.Match3;

/// <summary>Which picture a square beside the board gets: the first rule that fits says so.</summary>
/// <param name="With">Neighbours on which tiles stand.</param>
/// <param name="Without">Neighbours on which none do.</param>
/// <param name="Rotation">In degrees, counter-clockwise; after mirroring.</param>
readonly record struct FrameRule(Neighbours With, Neighbours Without, FramePiece Piece, int Rotation, bool IsMirrored = false)
{
    public static readonly FrameRule[] All =
    [
        new(Sides, None, FramePiece.Hole, 0),
        new(W | E | N, S, FramePiece.HoleOneOpening, 0),
        new(W | N | S, E, FramePiece.HoleOneOpening, 90),
        new(W | E | S, N, FramePiece.HoleOneOpening, 180),
        new(E | N | S, W, FramePiece.HoleOneOpening, 270),
        new(W | S | NE, None, FramePiece.InnerCornerOuterCorner, 0),
        new(E | S | NW, None, FramePiece.InnerCornerOuterCorner, 90),
        new(E | N | SW, None, FramePiece.InnerCornerOuterCorner, 180),
        new(W | N | SE, None, FramePiece.InnerCornerOuterCorner, 270),
        new(W | S, None, FramePiece.InnerCorner, 0),
        new(E | S, None, FramePiece.InnerCorner, 90),
        new(E | N, None, FramePiece.InnerCorner, 180),
        new(W | N, None, FramePiece.InnerCorner, 270),
        new(S | NW | NE, N, FramePiece.EdgeTwoCorners, 0),
        new(E | NW | SW, W, FramePiece.EdgeTwoCorners, 90),
        new(N | SW | SE, S, FramePiece.EdgeTwoCorners, 180),
        new(W | NE | SE, E, FramePiece.EdgeTwoCorners, 270),
        new(S | NW, N | W, FramePiece.EdgeOneCorner, 0),
        new(S | NE, N | E, FramePiece.EdgeOneCorner, 0, true),
        new(N | SW, S | W, FramePiece.EdgeOneCorner, 180, true),
        new(N | SE, S | E, FramePiece.EdgeOneCorner, 180),
        new(E | SW, W | S, FramePiece.EdgeOneCorner, 90),
        new(E | NW, W | N, FramePiece.EdgeOneCorner, 90, true),
        new(W | SE, E | S, FramePiece.EdgeOneCorner, 270, true),
        new(W | NE, E | N, FramePiece.EdgeOneCorner, 270),
        new(Diagonals, Sides, FramePiece.FourOuterCorner, 0),
        new(SW | SE | NE, Sides, FramePiece.ThreeOuterCorner, 0),
        new(NW | NE | SE, Sides, FramePiece.ThreeOuterCorner, 90),
        new(NW | SW | NE, Sides, FramePiece.ThreeOuterCorner, 180),
        new(NW | SW | SE, Sides, FramePiece.ThreeOuterCorner, 270),
        new(SW | SE, Sides, FramePiece.TwoOuterCorner, 0),
        new(NE | SE, Sides, FramePiece.TwoOuterCorner, 90),
        new(NW | NE, Sides, FramePiece.TwoOuterCorner, 180),
        new(NW | SW, Sides, FramePiece.TwoOuterCorner, 270),
        new(NW | SE, SW | NE | N | E | S | W, FramePiece.TwoOuterCornerDiagonal, 90),
        new(NE | SW, SE | NW | N | E | S | W, FramePiece.TwoOuterCornerDiagonal, 0),
        new(SW, W | S, FramePiece.OuterCorner, 0),
        new(SE, E | S, FramePiece.OuterCorner, 90),
        new(NE, E | N, FramePiece.OuterCorner, 180),
        new(NW, W | N, FramePiece.OuterCorner, 270),
        new(N | S, None, FramePiece.FacingEdges, 0),
        new(W | E, None, FramePiece.FacingEdges, 90),
        new(S, W | E, FramePiece.Edge, 0),
        new(E, S | N, FramePiece.Edge, 90),
        new(N, W | E, FramePiece.Edge, 180),
        new(W, S | N, FramePiece.Edge, 270),
    ];

    public static FrameRule? Find(Neighbours playable)
    {
        foreach (var rule in All)
            if ((playable & rule.With) == rule.With && (playable & rule.Without) == None) return rule;
        return null;
    }
}
