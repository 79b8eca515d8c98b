namespace Veyra.Match3;

/// <summary>The pictures of a board's frame.</summary>
enum FramePiece
{
    Hole,
    HoleOneOpening,
    InnerCornerOuterCorner,
    InnerCorner,
    EdgeTwoCorners,
    EdgeOneCorner,
    FourOuterCorner,
    ThreeOuterCorner,
    TwoOuterCorner,
    TwoOuterCornerDiagonal,
    OuterCorner,
    FacingEdges,
    Edge,
}
