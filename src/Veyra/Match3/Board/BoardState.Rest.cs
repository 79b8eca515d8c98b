namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>The last tick that began with something moving, or in which the rest after a move was complete.</summary>
    uint lastFluxTick;

    bool cellsMayChange = true;

    /// <summary>A piece is changing in several steps.</summary>
    bool inFlux;

    /// <summary>Sequences that hold the board from rest by themselves.</summary>
    int activeAnimations;

    /// <summary>
    /// Nothing falls, spawns, matches or animates, and nothing did in the last two ticks. Turns, the end of the game and the
    /// player's input wait for this.
    /// </summary>
    public bool AtRest => (TickCount == 0 || TickCount - lastFluxTick >= 2)
        && Spawning.NoPendingSpawns
        && !Animation.HasActiveTasks
        && !inFlux
        && activeAnimations == 0
        && pendingChanges.Count == 0
        && MarkedHomingPositions.Count == 0
        && AllTilesAtRest()
        && AllCellsAtRest();

    public bool AllTilesAtRest()
    {
        foreach (var tile in Tiles.Items)
            if (tile is not null && (tile.State != TileState.AtRest || tile.Animating)) return false;
        return true;
    }

    public bool AllCellsAtRest()
    {
        if (!cellsMayChange) return true;
        foreach (var cell in Cells.Items)
            if (cell is not null && (cell.State != CellState.AtRest || cell.Animating)) return false;
        cellsMayChange = false;
        return true;
    }

    /// <summary>A cell has been destroyed or animates. Otherwise nobody has to look at them.</summary>
    internal void NoteCellChange() => cellsMayChange = true;

    public void ToggleBoardInFlux(bool _inFlux) => inFlux = _inFlux;

    /// <summary>Whoever changes pieces outside a tick lets the board look at them before it rests.</summary>
    public void ForceBoardTickBeforeRest() => lastFluxTick = TickCount - 1;

    public void ToggleEORSequence() => EORActive = true;

    /// <summary>Holds the board from rest until the matching <see cref="PopActiveAnimation"/>.</summary>
    public void PushActiveAnimation() => activeAnimations++;

    public void PopActiveAnimation() => activeAnimations--;
}
