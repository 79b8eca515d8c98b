namespace Veyra.Match3;

/// <summary>Writes all cells of a kind into one tile map.</summary>
public abstract class BaseSingleTileMap_CellViewArchetype<CellType, CellViewType> : BaseTileMap_CellViewArchetype<CellType, CellViewType>
    where CellType : Cell where CellViewType : CellViewData, new()
{
    [Authored] protected SortingLayer SortingLayer = SortingLayer.Default;
    [Authored] protected int OrderInLayer;

    protected TileMap? Tilemap;

    public override void OnCellViewInit(Cell _cell, CellViewData _cellView, BoardController _boardController) => Tilemap = CreateTileMap(SortingLayer, OrderInLayer);

    protected Int2 BoardToTilePosition(Int2 _position) => BoardToTilePosition(_position, Tilemap);
}
