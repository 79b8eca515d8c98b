namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Lays a copy of a cell that spreads with damage, if there is room for it.</summary>
    /// <returns>Whether such cells lie there now, so that the spreading may go on.</returns>
    public static bool SpawnSpreadable(Cell _spreadableCell, Int2 _spawnPos, BoardState _boardState)
    {
        if (!_boardState.Positioning.IsInPlay(_spawnPos)) return false;
        var place = new Int3(_spawnPos, _spreadableCell.Position.Z);
        if (_boardState.Cells[place] is not null) return true;
        if (_boardState.Cells[_spawnPos.X, _spawnPos.Y, 0] is not { CellArchetype.AllowTiles: true }) return false;
        var tile = _boardState.Tiles[_spawnPos];
        if (tile is { Health: > 0 } && tile.TileArchetype.HasTag(TileTag.Obstacle)) return false;
        var cell = _spreadableCell.Clone(place);
        _boardState.Cells[place] = cell;
        cell.CellArchetype.OnSpawned(cell, tile, _boardState);
        return true;
    }

    /// <summary>The cell at a square that damage carries along, if there is one.</summary>
    static Cell? FindSpreadable(Int2 position, BoardState boardState) =>
        boardState.Positioning.AnyCellHasTag(position, CellTag.DamageSpreadable, out var cell) ? cell : null;
}
