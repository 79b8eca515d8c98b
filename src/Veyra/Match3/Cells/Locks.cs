using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>Cells that stay in place and hold whatever tile is on their square, until they are broken.</summary>
public abstract class Holding_CellArchetype : CellArchetype<Lock_Cell>
{
    /// <summary>Restricts what a tile can do while it is held.</summary>
    protected abstract void Restrain(Tile tile);

    /// <summary>Lifts those restrictions.</summary>
    protected abstract void Free(Tile tile);

    protected void Hold(Lock_Cell cell, Tile tile)
    {
        cell.LockedTile = tile;
        Restrain(tile);
    }

    protected override string GetCellCode(Lock_Cell cell) => $"{ItemCode}{cell.Health}";

    protected override void OnCellDestroyed(Lock_Cell cell, Tile? tile, BoardState boardState)
    {
        LetGoOfDeparted(cell, tile, boardState);
        if (tile is null) return;
        if (boardState.IsWatched) EventManager.Fire("LockDestroyedEvent", this);
        TileRelease.AfterDelay(tile, Free, boardState);
    }

    protected override void OnCellTick(Lock_Cell cell, BoardState boardState)
    {
        if (cell.State == CellState.Destroyed) return;
        var tile = boardState.Tiles[cell.Position.XY];
        LetGoOfDeparted(cell, tile, boardState);
        if (tile is not null && (cell.LockedTile is null || !tile.Frozen)) Hold(cell, tile);
    }

    /// <summary>Frees a tile that has left the cell, unless another such cell already holds it.</summary>
    protected void LetGoOfDeparted(Lock_Cell lockCell, Tile? standing, BoardState boardState)
    {
        if (lockCell.LockedTile is not { } held || held == standing) return;
        lockCell.LockedTile = null;
        foreach (var cell in boardState.Cells.At(held.Position))
            if (cell is Lock_Cell { State: CellState.AtRest } other && other.LockedTile == held) return;
        Free(held);
    }
}

/// <summary>A lock or a police tape, with the tile that it holds.</summary>
public class Lock_Cell(
    ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health, Match3Level.LevelCell levelCell)
    : Cell(archetype, position, size, gravity, health, levelCell)
{
    /// <summary>The tile it holds, if any.</summary>
    public Tile? LockedTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy copy)
    {
        base.OnBoardCopied(copy);
        LockedTile = copy.Of(LockedTile);
    }
}

/// <summary>A lock: its tile can match, but can't be moved, damaged or collected. Matching the tile opens the lock.</summary>
public class Lock_CellArchetype : Holding_CellArchetype
{
    protected override void Restrain(Tile tile)
    {
        tile.Invincible = tile.Frozen = true;
        tile.GoalCollectable = false;
    }

    protected override void Free(Tile tile)
    {
        tile.Invincible = tile.Frozen = false;
        tile.GoalCollectable = true;
    }

    protected override void OnCellSpawned(Lock_Cell cell, Tile? tile, BoardState boardState)
    {
        if (tile is null) cell.DestroyCell(boardState);
        else Hold(cell, tile);
    }

    protected override void OnCellMatched(Lock_Cell cell, Tile? tile, TileMatch match, BoardState boardState) => cell.Damage(1, boardState);

    protected override void OnCellDamaged(Lock_Cell cell, Tile? tile, BoardState boardState)
    {
        if (cell.Health > 0) cell.RunAnimation(new(AnimationType.LockDamaged, cell), null, boardState);
    }
}

/// <summary>Makes locks.</summary>
public class Lock_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new Lock_Cell(CellArchetype, position, Size, Gravity, StartingHealth, entry);
}

/// <summary>
/// Police tape: the tile behind it falls, but can't be matched, swapped, damaged or collected. Adjacent matches tear the tape.
/// </summary>
public class PoliceTape_CellArchetype : Holding_CellArchetype
{
    protected override void Restrain(Tile tile)
    {
        tile.Invincible = true;
        tile.GoalCollectable = tile.CanMatch = false;
    }

    protected override void Free(Tile tile)
    {
        tile.Invincible = false;
        tile.GoalCollectable = tile.CanMatch = true;
    }

    protected override void OnCellFilled(Lock_Cell cell, Tile? tile, BoardState boardState)
    {
        LetGoOfDeparted(cell, tile, boardState);
        if (tile is not null) Hold(cell, tile);
    }

    protected override void OnCellMatchedAdjacent(Lock_Cell cell, Tile? tile, BoardState boardState) => cell.Damage(1, boardState);
}

/// <summary>Makes police tapes.</summary>
public class PoliceTape_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new Lock_Cell(CellArchetype, position, Size, Gravity, StartingHealth, entry);
}
