namespace Veyra.Match3;

/// <summary>Shows each cell as one picture of a tile map.</summary>
public abstract class TileMap_CellViewArchetype<CellType, CellViewType> : BaseSingleTileMap_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    /// <summary>Null shows nothing.</summary>
    protected abstract Sprite? GetTile(CellType _cell, CellViewType _cellView);

    protected override void OnCellCreated(CellType _cell, CellViewType _cellView, BoardController _boardController) =>
        Show(_cell, GetTile(_cell, _cellView));

    protected override void OnCellDamaged(CellType _cell, CellViewType _cellView, BoardController _boardController) =>
        Show(_cell, GetTile(_cell, _cellView));

    protected override void OnCellDestroyed(CellType _cell, CellViewType _cellView, BoardController _boardController) => Show(_cell, null);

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

    public override void OnCellViewInit(Cell _cell, CellViewData _cellView, BoardController _boardController) =>
        Tilemap = CreateTileMap(SortingLayer, OrderInLayer);

    protected Int2 BoardToTilePosition(Int2 _position) => BoardToTilePosition(_position, Tilemap);
}

/// <summary>Writes all cells of a kind into tile maps.</summary>
public abstract class BaseTileMap_CellViewArchetype<CellType, CellViewType> : CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    /// <summary>Where a board position lies in a tile map.</summary>
    protected Int2 BoardToTilePosition(Int2 _position, TileMap? _tilemap) =>
        _tilemap == null ? Int2.Zero : _tilemap.WorldToCell(RequireBoardUI().BoardToWorldPosition(_position));

    protected TileMap CreateTileMap(SortingLayer _sortingLayer, int _orderInLayer)
    {
        var grid = new SceneObject($"{Name}-TileMap", BoardContainer?.Object);
        grid.Transform.LocalPosition = new(-0.5f, -0.5f, 0);    // cells have their centres on whole numbers
        var tilemap = new SceneObject("TileMap", grid).AddComponent<TileMap>();
        (tilemap.SortingLayer, tilemap.SortingOrder) = (_sortingLayer, _orderInLayer);
        return tilemap;
    }
}
