namespace Veyra.Match3;

/// <summary>Shows each cell as one picture of a tile map.</summary>
public abstract class TileMap_CellViewArchetype<CellType, CellViewType> : BaseSingleTileMap_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    /// <summary>Null shows nothing.</summary>
    protected abstract Sprite? GetTile(CellType _cell, CellViewType _cellView);

    protected override void OnCellCreated(CellType _cell, CellViewType _cellView, BoardController _boardController) => Show(_cell, GetTile(_cell, _cellView));

    protected override void OnCellDamaged(CellType _cell, CellViewType _cellView, BoardController _boardController) => Show(_cell, GetTile(_cell, _cellView));

    protected override void OnCellDestroyed(CellType _cell, CellViewType _cellView, BoardController _boardController) => Show(_cell, null);

    void Show(CellType cell, Sprite? tile)
    {
        if (Tilemap != null) Tilemap[BoardToTilePosition(cell.Position.XY)] = tile == null ? null : new MapTile(tile);
    }
}
