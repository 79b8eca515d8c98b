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
        LetGoOfDeparted(_cell, _tile, _boardState);
        if (_tile is null) return;
        if (_boardState.IsWatched) EventManager.Fire("LockDestroyedEvent", this);
        TileRelease.AfterDelay(_tile, Free, _boardState);
    }

    protected override void OnCellTick(Lock_Cell _cell, BoardState _boardState)
    {
        if (_cell.State == CellState.Destroyed) return;
        var tile = _boardState.Tiles[_cell.Position.XY];
        LetGoOfDeparted(_cell, tile, _boardState);
        if (tile is not null && (_cell.LockedTile is null || !tile.Frozen)) Hold(_cell, tile);
    }

    /// <summary>Frees a tile that has left the cell, unless the next one holds it by now.</summary>
    protected void LetGoOfDeparted(Lock_Cell _cell, Tile? _standing, BoardState _boardState)
    {
        if (_cell.LockedTile is not { } held || held == _standing) return;
        _cell.LockedTile = null;
        foreach (var cell in _boardState.Cells.At(held.Position))
            if (cell is Lock_Cell { State: CellState.AtRest } other && other.LockedTile == held) return;
        Free(held);
    }
}
