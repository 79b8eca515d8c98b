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

/// <summary>A lock or a police tape, with the tile that it holds.</summary>
public class Lock_Cell(
    ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>The tile it holds, if any.</summary>
    public Tile? LockedTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        LockedTile = _copy.Of(LockedTile);
    }
}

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

    protected override void OnCellMatched(Lock_Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState) =>
        _cell.Damage(1, _boardState);

    protected override void OnCellDamaged(Lock_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_cell.Health > 0) _cell.RunAnimation(new(AnimationType.LockDamaged, _cell), null, _boardState);
    }
}

/// <summary>Makes locks.</summary>
public class Lock_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Lock_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}

/// <summary>
/// Police tape: the tile behind it falls, but doesn't match, and isn't swapped, damaged or collected. Matches beside it tear it.
/// </summary>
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

/// <summary>Makes police tapes.</summary>
public class PoliceTape_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Lock_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}
