namespace Veyra.Match3;

/// <summary>
/// Lays the floor of the board and the frame around it, whatever its shape and its holes. A square of the frame is chosen by
/// which of its eight neighbours are playable; its pictures are drawn for one direction and turned.
/// </summary>
public abstract class OuterTileMap_CellViewArchetype<CellType, CellViewType> : BaseSingleTileMap_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    static readonly (Neighbours Name, Int2 Step)[] around =
    [
        (Neighbours.N, new(0, -1)), (Neighbours.E, new(1, 0)), (Neighbours.S, new(0, 1)), (Neighbours.W, new(-1, 0)),
        (Neighbours.NE, new(1, -1)), (Neighbours.SE, new(1, 1)), (Neighbours.SW, new(-1, 1)), (Neighbours.NW, new(-1, -1)),
    ];

    /// <summary>The floor, in two shades by turns.</summary>
    [Authored] Sprite? center, centerAlt;

    /// <summary>An empty square with playable ones on all sides, or on three.</summary>
    [Authored] Sprite? hole, holeOneOpening;

    /// <summary>Playable squares at the left and below; the first with another at the upper right.</summary>
    [Authored] Sprite? innerCornerOuterCorner, innerCorner;

    /// <summary>A playable square below, and others diagonally above: on both sides, on the left, or none.</summary>
    [Authored] Sprite? edgeTwoCorners, edgeOneCorner, edge;

    /// <summary>Playable squares above and below.</summary>
    [Authored] Sprite? facingEdges;

    /// <summary>Only diagonal neighbours: all, all but the upper left, the two below, those at the upper right and lower left, or the lower left.</summary>
    [Authored] Sprite? fourOuterCorner, threeOuterCorner, twoOuterCorner, twoOuterCornerDiagonal, outerCorner;

    /// <summary>Makes one flat colour of all pictures; without it the board casts no shadow.</summary>
    [Authored] Material? shadowMaterial;
    [Authored] float shadowAlpha = 0.28f;

    /// <summary>How far the shadow lies below the board, and how much wider it is on all sides, in cells.</summary>
    [Authored] float shadowDrop = 0.13f, shadowSpread = 0.075f;

    int cellZ;

    public override void OnCellViewInit(Cell _cell, CellViewData _cellView, BoardController _boardController)
    {
        base.OnCellViewInit(_cell, _cellView, _boardController);
        cellZ = _cell.Position.Z;
        var cells = _boardController.BoardState.Cells;
        for (int x = -1; x <= cells.Width; x++)
            for (int y = -1; y <= cells.Height; y++)
            {
                var position = new Int2(x, y);
                if (HasCell(position)) Place(position, ((x + y) & 1) == 0 ? center : centerAlt, false, 0);
                else if (FrameRule.Find(FindPlayable(position)) is { } rule) Place(position, SpriteOf(rule.Piece), rule.IsMirrored, rule.Rotation);
            }
        if (shadowMaterial != null) CastShadow(Tilemap!);
        Bake(Tilemap!.Transform.Parent!.Object, SortingLayer, OrderInLayer, 1);
    }

    /// <summary>What never changes is painted once and kept as one picture.</summary>
    static void Bake(SceneObject ground, SortingLayer layer, int order, float alpha)
    {
        var baked = ground.AddComponent<BakedLayer>();
        (baked.SortingLayer, baked.SortingOrder, baked.Color) = (layer, order, Color.White.WithAlpha(alpha));
    }

    /// <summary>The board's own shape, laid several times around its place, is that shape grown on all sides.</summary>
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

    /// <summary>Where tiles stand or fall through. Else the frame would cross the way into a portal.</summary>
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
