namespace Veyra.Match3;

/// <summary>A lock: its tile matches, but neither moves nor is damaged or collected. Matches of the tile open the lock.</summary>
public class Lock_CellArchetype : Holding_CellArchetype
{
    protected override void Restrain(Tile _tile)
    {
        _tile.Invincible = _tile.Frozen = true;
        _tile.GoalCollectable = false;
    }

    protected override void Free(Tile _tile)
    {
        _tile.Invincible = _tile.Frozen = false;
        _tile.GoalCollectable = true;
    }

    protected override void OnCellSpawned(Lock_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_tile is null) _cell.DestroyCell(_boardState);
        else Hold(_cell, _tile);
    }

    protected override void OnCellMatched(Lock_Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState) => _cell.Damage(1, _boardState);

    protected override void OnCellDamaged(Lock_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_cell.Health > 0) _cell.RunAnimation(new(AnimationType.LockDamaged, _cell), null, _boardState);
    }
}
