namespace Veyra.Match3;

/// <summary>Cells that always look the same, in one tile map.</summary>
public sealed class SingleTile_CellViewArchetype : TileMap_CellViewArchetype<Cell, CellViewData>
{
    [Authored] Sprite? tile;

    protected override Sprite? GetTile(Cell _cell, CellViewData _cellView) => tile;
}
