using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>Cells that stay where they are and hold whatever tile stands there, until they are broken.</summary>
public abstract class Holding_CellArchetype : CellArchetype<Lock_Cell>
{
    /// <summary>Takes from a tile what it can't do while it is held.</summary>
    protected abstract void Restrain(Tile _tile);

    /// <summary>Gives that back.</summary>
    protected abstract void Free(Tile _tile);

    protected void Hold(Lock_Cell _cell, Tile _tile)
    {
        _cell.LockedTile = _tile;
        Restrain(_tile);
    }

    protected override string GetCellCode(Lock_Cell _cell) => $"{ItemCode}{_cell.Health}";

    protected override void OnCellDestroyed(Lock_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_tile is null) return;
        if (_boardState.FiresEvents && _boardState.Animation.BoardView.AnimationsEnabled) EventManager.Fire("LockDestroyedEvent", this);
        TileRelease.AfterDelay(_tile, Free, _boardState);
    }

    protected override void OnCellTick(Lock_Cell _cell, BoardState _boardState)
    {
        if (_cell.State == CellState.Destroyed || _boardState.Tiles[_cell.Position.XY] is not { } tile) return;
        if (_cell.LockedTile is not { } held) Hold(_cell, tile);
        else if (held.TileId != tile.TileId)
        {
            Free(held);
            Hold(_cell, tile);
        }
        else if (!tile.Frozen) Hold(_cell, tile);
    }
}
