namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>Whether a hit there would do anything to the tile, or without one to a cell.</summary>
    public bool CanDamagePosition(Int2 _position)
    {
        if (BoardState.Tiles[_position] is { } tile) return tile.TileArchetype.TakesDamage;
        foreach (var cell in BoardState.Cells.At(_position))
            if (cell is { CellArchetype.TakesDamage: true }) return true;
        return false;
    }

    /// <summary>Hits the tile of a square; without one, or when both are asked for, its cells from the top down.</summary>
    public void DamagePosition(Int2 _position, bool _damageBothTileAndCell, out bool _damageSuccessful)
    {
        _damageSuccessful = false;
        if (BoardState.Tiles[_position] is { } tile)
        {
            _damageSuccessful = true;
            DamageTile(tile);
            if (!_damageBothTileAndCell) return;
        }
        for (int layer = BoardState.Cells.Layers - 1; layer >= 0; layer--)
        {
            if (BoardState.Cells[_position.X, _position.Y, layer] is not { CellArchetype.TakesDamage: true } cell) continue;
            _damageSuccessful = true;
            DamageCell(cell);
        }
    }

    /// <summary>One hit, and one tick.</summary>
    public void DamageTile(Tile _tile)
    {
        _tile.Damage(1, BoardState);
        UpdateBoard();
    }

    /// <summary>One hit, and one tick.</summary>
    public void DamageCell(Cell _cell)
    {
        _cell.Damage(1, BoardState);
        UpdateBoard();
    }
}
