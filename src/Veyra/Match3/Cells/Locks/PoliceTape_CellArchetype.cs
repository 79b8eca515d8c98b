namespace Veyra.Match3;

/// <summary>Police tape: the tile behind it falls, but doesn't match, and isn't swapped, damaged or collected. Matches beside it tear it.</summary>
public class PoliceTape_CellArchetype : Holding_CellArchetype
{
    protected override void Restrain(Tile _tile)
    {
        _tile.Invincible = true;
        _tile.GoalCollectable = _tile.CanMatch = false;
    }

    protected override void Free(Tile _tile)
    {
        _tile.Invincible = false;
        _tile.GoalCollectable = _tile.CanMatch = true;
    }

    protected override void OnCellFilled(Lock_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        LetGoOfDeparted(_cell, _tile, _boardState);
        if (_tile is not null) Hold(_cell, _tile);
    }

    protected override void OnCellMatchedAdjacent(Lock_Cell _cell, Tile? _tile, BoardState _boardState) => _cell.Damage(1, _boardState);
}
