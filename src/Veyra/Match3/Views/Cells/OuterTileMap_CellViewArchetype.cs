using static Veyra.Match3.Neighbours;

namespace Veyra.Match3;

/// <summary>
/// Draws the board's floor and the frame around it, whatever its shape and holes. Each frame square's picture depends on which of
/// its eight neighbours are playable. The pictures are drawn for one direction, and rotated.
/// </summary>
public abstract class OuterTileMap_CellViewArchetype<CellType, CellViewType> : BaseSingleTileMap_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    static readonly (Neighbours Name, Int2 Step)[] around =
    [
        (Neighbours.N, new(0, -1)), (Neighbours.E, new(1, 0)), (Neighbours.S, new(0, 1)), (Neighbours.W, new(-1, 0)),
        (Neighbours.NE, new(1, -1)), (Neighbours.SE, new(1, 1)), (Neighbours.SW, new(-1, 1)), (Neighbours.NW, new(-1, -1)),
    ];

    /// <summary>The floor, in two alternating shades.</summary>
    [Authored] Sprite? center, centerAlt;

    /// <summary>An empty square with playable ones on all four sides, or on three.</summary>
    [Authored] Sprite? hole, holeOneOpening;

    /// <summary>Playable squares on the left and below; the first also has one at the upper right.</summary>
    [Authored] Sprite? innerCornerOuterCorner, innerCorner;

    /// <summary>A playable square below, and others diagonally above: on both sides, on the left, or none.</summary>
    [Authored] Sprite? edgeTwoCorners, edgeOneCorner, edge;

    /// <summary>Playable squares above and below.</summary>
    [Authored] Sprite? facingEdges;

    /// <summary>
    /// Only diagonal neighbours: all, all but the upper left, the lower two, the upper right and lower left, or the lower left.
    /// </summary>
    [Authored] Sprite? fourOuterCorner, threeOuterCorner, twoOuterCorner, twoOuterCornerDiagonal, outerCorner;

    /// <summary>Turns all pictures into one flat colour. Without it, the board has no shadow.</summary>
    [Authored] Material? shadowMaterial;
    [Authored] float shadowAlpha = 0.28f;

    /// <summary>How far down the shadow is offset, and how far it extends on all sides, in cells.</summary>
    [Authored] float shadowDrop = 0.13f, shadowSpread = 0.075f;

    int cellZ;

    public override void OnCellViewInit(Cell cell, CellViewData cellView, BoardController boardController)
    {
        base.OnCellViewInit(cell, cellView, boardController);
        cellZ = cell.Position.Z;
        var cells = boardController.BoardState.Cells;
        for (int x = -1; x <= cells.Width; x++)
            for (int y = -1; y <= cells.Height; y++)
            {
                var position = new Int2(x, y);
                if (HasCell(position)) Place(position, ((x + y) & 1) == 0 ? center : centerAlt, false, 0);
                else if (FrameRule.Find(FindPlayable(position)) is { } rule)
                    Place(position, SpriteOf(rule.Piece), rule.IsMirrored, rule.Rotation);
            }
        if (shadowMaterial != null) CastShadow(Tilemap!);
        Bake(Tilemap!.Transform.Parent!.Object, SortingLayer, OrderInLayer, 1);
    }

    /// <summary>Draws what never changes only once, and keeps it as one picture.</summary>
    static void Bake(SceneObject ground, SortingLayer layer, int order, float alpha)
    {
        var baked = ground.AddComponent<BakedLayer>();
        (baked.SortingLayer, baked.SortingOrder, baked.Color) = (layer, order, Color.White.WithAlpha(alpha));
    }

    /// <summary>Draws the board's shape several times in a circle, which makes it larger on all sides.</summary>
    void CastShadow(TileMap ground)
    {
        const int copies = 12;
        var shadow = new SceneObject("Shadow", BoardContainer!.Object);
        shadow.Transform.LocalPosition = new(-0.5f, -0.5f - shadowDrop, 0);
        for (int i = 0; i < copies; i++)
        {
            var copy = new SceneObject("Copy", shadow).AddComponent<TileMap>();
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / copies);
            copy.Transform.LocalPosition = new(cos * shadowSpread, sin * shadowSpread, 0);
            copy.Material = shadowMaterial;
            foreach (var (cell, tile) in ground.Tiles) copy[cell] = tile;
        }
        Bake(shadow, SortingLayer, OrderInLayer - 1, shadowAlpha);
    }

    Neighbours FindPlayable(Int2 position)
    {
        var playable = Neighbours.None;
        foreach (var (name, step) in around)
            if (HasCell(position + step)) playable |= name;
        return playable;
    }

    /// <summary>Includes squares that tiles only fall through, or the frame would cross the way into a portal.</summary>
    bool HasCell(Int2 position) => BoardState!.Positioning.IsInsideBoard(position)
        && BoardState.Cells[position.X, position.Y, cellZ]?.CellArchetype is { AllowTiles: true } or { AllowFall: true };

    void Place(Int2 position, Sprite? tile, bool mirrored, int rotation)
    {
        if (tile != null) Tilemap![BoardToTilePosition(position)] = new MapTile(tile, rotation, mirrored);
    }

    Sprite? SpriteOf(FramePiece piece) => piece switch
    {
        FramePiece.Hole => hole,
        FramePiece.HoleOneOpening => holeOneOpening,
        FramePiece.InnerCornerOuterCorner => innerCornerOuterCorner,
        FramePiece.InnerCorner => innerCorner,
        FramePiece.EdgeTwoCorners => edgeTwoCorners,
        FramePiece.EdgeOneCorner => edgeOneCorner,
        FramePiece.FourOuterCorner => fourOuterCorner,
        FramePiece.ThreeOuterCorner => threeOuterCorner,
        FramePiece.TwoOuterCorner => twoOuterCorner,
        FramePiece.TwoOuterCornerDiagonal => twoOuterCornerDiagonal,
        FramePiece.OuterCorner => outerCorner,
        FramePiece.FacingEdges => facingEdges,
        _ => edge,
    };
}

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

/// <summary>Chooses the picture of a square next to the board. The first rule that fits applies.</summary>
/// <param name="With">Neighbours that must be playable.</param>
/// <param name="Without">Neighbours that mustn't be playable.</param>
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

/// <summary>The squares around one, north being up on the screen.</summary>
[Flags]
enum Neighbours
{
    None = 0,
    N = 1,
    E = 2,
    S = 4,
    W = 8,
    NE = 16,
    SE = 32,
    SW = 64,
    NW = 128,
    Sides = N | E | S | W,
    Diagonals = NE | SE | SW | NW,
}
