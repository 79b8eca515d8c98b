namespace Veyra.Match3;

/// <summary>Shows each cell as one picture of a tile map.</summary>
public abstract class TileMap_CellViewArchetype<CellType, CellViewType> : BaseSingleTileMap_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    /// <summary>Null shows nothing.</summary>
    protected abstract Sprite? GetTile(CellType cell, CellViewType cellView);

    protected override void OnCellCreated(CellType cell, CellViewType cellView, BoardController boardController) =>
        Show(cell, GetTile(cell, cellView));

    protected override void OnCellDamaged(CellType cell, CellViewType cellView, BoardController boardController) =>
        Show(cell, GetTile(cell, cellView));

    protected override void OnCellDestroyed(CellType cell, CellViewType cellView, BoardController boardController) => Show(cell, null);

    void Show(CellType cell, Sprite? tile)
    {
        if (Tilemap != null) Tilemap[BoardToTilePosition(cell.Position.XY)] = tile == null ? null : new MapTile(tile);
    }
}

/// <summary>Writes all cells of a kind into one tile map.</summary>
public abstract class BaseSingleTileMap_CellViewArchetype<CellType, CellViewType> : BaseTileMap_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    [Authored] protected SortingLayer SortingLayer = SortingLayer.Default;
    [Authored] protected int OrderInLayer;

    protected TileMap? Tilemap;

    public override void OnCellViewInit(Cell cell, CellViewData cellView, BoardController boardController) =>
        Tilemap = CreateTileMap(SortingLayer, OrderInLayer);

    protected Int2 BoardToTilePosition(Int2 position) => BoardToTilePosition(position, Tilemap);
}

/// <summary>Writes all cells of a kind into tile maps.</summary>
public abstract class BaseTileMap_CellViewArchetype<CellType, CellViewType> : CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    /// <summary>Where a board position lies in a tile map.</summary>
    protected Int2 BoardToTilePosition(Int2 position, TileMap? tilemap) =>
        tilemap == null ? Int2.Zero : tilemap.WorldToCell(RequireBoardUI().BoardToWorldPosition(position));

    protected TileMap CreateTileMap(SortingLayer sortingLayer, int orderInLayer)
    {
        var grid = new SceneObject($"{Name}-TileMap", BoardContainer?.Object);
        grid.Transform.LocalPosition = new(-0.5f, -0.5f, 0);    // cells have their centres on whole numbers
        var tilemap = new SceneObject("TileMap", grid).AddComponent<TileMap>();
        (tilemap.SortingLayer, tilemap.SortingOrder) = (sortingLayer, orderInLayer);
        return tilemap;
    }
}
