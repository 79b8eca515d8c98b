namespace Veyra.Match3;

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
