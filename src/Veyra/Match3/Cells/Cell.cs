using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>
/// A piece of the ground: the square itself with its gravity, or something under or over its tile. A square can hold one per layer.
/// Kinds that keep more state derive from this class.
/// </summary>
public class Cell
{
    public readonly ICellArchetype CellArchetype;

    /// <summary>Column, row and layer; for a larger cell, those of its bottom left square.</summary>
    public Int3 Position;

    /// <summary>Squares covered on its layer: to the right, and upwards on the board.</summary>
    public Int2 Size;

    /// <summary>Which way tiles fall from here. Change it with <see cref="SetGravity"/>.</summary>
    public Direction Gravity;

    public CellState State { get; private set; }

    public int Health;

    /// <summary>Takes no damage.</summary>
    public bool Invincible;

    /// <summary>Taken off the board for good.</summary>
    public bool Removed;

    /// <summary>The falling tile that has claimed this cell as the end of its fall.</summary>
    public Tile? ExtendedFallTile;

    /// <summary>One text for each parameter that its factory declares.</summary>
    public string[] CellParameters;

    /// <summary>The hooks that the board has to call on it.</summary>
    internal readonly PieceHooks Hooks;

    /// <summary>Copied from its kind, because gravity reads them all the time.</summary>
    internal readonly bool AllowTiles, AllowFall;

    public Cell(ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health, Match3Level.LevelCell levelCell)
    {
        CellArchetype = archetype;
        Hooks = ArchetypeHooks.Of(archetype);
        AllowTiles = archetype.AllowTiles;
        AllowFall = archetype.AllowFall;
        Position = position;
        Size = size;
        Gravity = gravity;
        Health = health;
        CellParameters = PlacementParameters.Read(levelCell.Cell, levelCell.Parameters);
    }

    public void ResetHealth() => Health = 1;

    /// <summary>Marks it as removed. The board calls this when it takes the cell off.</summary>
    public void Remove() => Removed = true;

    public void SetGravity(Direction newGravity, BoardState boardState)
    {
        if (Gravity == newGravity) return;
        Gravity = newGravity;
        boardState.Positioning.ClearCellCache();
    }

    /// <summary>A tile that was destroyed on its way no longer claims anything.</summary>
    public bool IsClaimedByTile(Tile? ignoredTile) => ExtendedFallTile is { Removed: false } claimant && claimant != ignoredTile;

    /// <summary>A placement parameter as a typed value, parsed by the cell's kind.</summary>
    public T GetParameter<T>(int index) => (uint)index < (uint)CellParameters.Length
        ? CellArchetype.GetParameter<T>(index, CellParameters[index])
        : throw new ArgumentOutOfRangeException(nameof(index), "Parameter index out of bounds!");

    public override string ToString() => $"{GetType().Name} ({Position.X}, {Position.Y})";

    /// <summary>The animation that its view is playing. Unless it is None, the board can't rest.</summary>
    public AnimationType AnimationType { get; private set; }

    Action<Cell>? animationOnComplete;

    public bool Animating => AnimationType != AnimationType.None;

    /// <summary>Asks the view to play an animation. The callback runs when it has ended.</summary>
    public void RunAnimation(CellAnimationEvent e, Action<Cell>? onComplete, BoardState boardState)
    {
        animationOnComplete = onComplete;
        AnimationType = e.Type;
        boardState.NoteCellChange();
        var shown = boardState.Animation.BoardView.RunAnimation(e);
        if (shown.IsCompletedSuccessfully) EndAnimation(onComplete);
        else EndAfter(shown, onComplete).Forget();
    }

    async Task EndAfter(Task shown, Action<Cell>? onComplete)
    {
        await shown;
        EndAnimation(onComplete);
    }

    void EndAnimation(Action<Cell>? onComplete)
    {
        AnimationType = AnimationType.None;
        onComplete?.Invoke(this);
    }

    /// <summary>A copy for another board, on which any running animation has already ended.</summary>
    public Cell Clone()
    {
        var copy = Copy();
        copy.EndCopiedAnimation();
        return copy;
    }

    /// <summary>A copy at another place, not yet put on the board.</summary>
    public Cell Clone(Int3 newPosition)
    {
        var copy = Clone();
        copy.Position = newPosition;
        return copy;
    }

    /// <summary>A plain copy. Its animation still counts as running until <see cref="EndCopiedAnimation"/>.</summary>
    internal Cell Copy()
    {
        var copy = (Cell)MemberwiseClone();
        if (CellParameters.Length > 0) copy.CellParameters = [.. CellParameters];
        return copy;
    }

    internal void EndCopiedAnimation()
    {
        if (AnimationType != AnimationType.None) EndAnimation(animationOnComplete);
    }

    /// <inheritdoc cref="Tile.OnBoardCopied"/>
    protected internal virtual void OnBoardCopied(BoardCopy copy) => ExtendedFallTile = copy.Of(ExtendedFallTile);

    public void Damage(int amount, BoardState boardState)
    {
        if (!CellArchetype.TakesDamage || Invincible || State == CellState.Destroyed || CellArchetype.IsShielded(this, boardState)) return;
        Health -= amount;
        CellArchetype.OnDamaged(this, boardState.Tiles[Position.X, Position.Y], boardState);
        boardState.OnCellDamaged(this);
        if (Health < 1)
        {
            Announce(boardState, CellArchetype.OnDestroyedEvent, false);
            DestroyCell(boardState);
        }
        else Announce(boardState, CellArchetype.OnDamagedEvent, CellArchetype.CollectGoalWhenDamaged);
    }

    /// <summary>Destroys the cell, whatever its health. It leaves the board in the next clearing.</summary>
    public void DestroyCell(BoardState? boardState)
    {
        if (boardState is null) return;
        State = CellState.Destroyed;
        boardState.NoteCellChange();
        var tile = boardState.Tiles[Position.X, Position.Y];
        CellArchetype.OnDestroyed(this, tile, boardState);
        for (int layer = 0; layer < boardState.Cells.Layers; layer++)
            if (boardState.Cells[Position.X, Position.Y, layer] is { } other && other != this)
                other.CellArchetype.OnStackedCellDestroyed(other, this, tile, boardState);
        RunAnimation(new(AnimationType.CellDestroyed, this), null, boardState);
        // A kind that counts its hits has counted them all by now.
        Announce(boardState, "", !CellArchetype.CollectGoalWhenDamaged);
    }

    void Announce(BoardState boardState, string eventId, bool countsAsCleared)
    {
        if (!boardState.FiresEvents) return;
        if (!string.IsNullOrEmpty(eventId)) EventManager.Fire(eventId, this);
        if (countsAsCleared) EventManager.Fire(this, new Match3ItemClearedEvent { ItemId = CellArchetype.Name });
    }

    /// <summary>A hash of its state, the same in every run.</summary>
    public virtual int LayoutHash
    {
        get
        {
            int hash = 17;
            hash = hash * 31 + Position.GetHashCode();
            hash = hash * 31 + (int)State;
            hash = hash * 31 + Health;
            hash = hash * 31 + (Removed ? 1 : 0);
            return PlacementParameters.FoldInto(hash, CellParameters);
        }
    }
}

public enum CellState
{
    AtRest = 0,
    /// <summary>Leaves the board in the next clearing.</summary>
    Destroyed = 1,
}
