namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>No tick has run yet.</summary>
    public bool FirstTick => TickCount == 0;

    /// <summary>
    /// Runs one tick: removes matched and destroyed pieces, places queued tiles, resolves new matches, lets tiles fall one step,
    /// fills empty squares from spawners, and calls every piece's hooks.
    /// </summary>
    public void Tick()
    {
        if (Tiles.MayBeMisplaced) RepairTilePositions();
        if (!AllTilesAtRest()) lastFluxTick = TickCount;
        // From here on, quiet means that everything was at rest and nothing has happened since.
        bool quiet = AllTilesAtRest() && AllCellsAtRest() && !FirstTick;
        if (!quiet) ClearMatchedAndDestroyed();
        if (FirstTick) TriggerOnStartCallbacks();
        quiet &= !Spawning.SpawnQueuedTiles();
        quiet &= !Matches.FindNewMatches();
        // With a resting tile on every square, nothing can fall or spawn.
        quiet = quiet && !AnySquareEmpty();
        if (!quiet)
        {
            Positioning.UpdateFallingTiles();
            Spawning.SpawnNewTiles();
        }
        RunOnTickCallbacks();
        TickCount++;
        if (QueueOnTurnCallbacks && AtRest) RunOnTurnCallbacks();
        if (AtRest)
        {
            NotifyBoardRest();
            Matches.ResetMatchStreak();
        }
    }

    /// <summary>Runs at least one tick, and then as many as it takes to come to rest.</summary>
    /// <param name="runAnimations">Whether the view animates what happens; otherwise it completes every request at once.</param>
    /// <param name="tickTimeout">Gives up after about this many ticks; 0 for no limit.</param>
    public void TickUntilRest(bool runAnimations, int tickTimeout = 0)
    {
        var view = Animation.BoardView;
        bool animationsEnabled = view.AnimationsEnabled;
        view.AnimationsEnabled = runAnimations;
        try
        {
            Tick();
            uint start = TickCount;
            while (!AtRest)
            {
                Tick();
                if (tickTimeout > 0 && TickCount - start > tickTimeout) break;
            }
        }
        finally
        {
            view.AnimationsEnabled = animationsEnabled;
        }
    }

    void ClearMatchedAndDestroyed()
    {
        int layers = Cells.Layers;
        for (int i = NextToClear(0); i >= 0; i = NextToClear(i + 1))
        {
            if (Tiles.Items[i] is { State: not TileState.AtRest, Animating: false } tile
                && (tile.State == TileState.Matched || (tile.State == TileState.Destroyed && tile.DestroyedTick < TickCount)))
                ClearTile(tile, i);
            // Checked again for each square, as a tile that leaves may destroy the cells under it.
            if (!cellsMayChange) continue;
            for (int layer = 0; layer < layers; layer++)
                if (Cells.Items[i * layers + layer] is { State: CellState.Destroyed } cell) ClearCell(cell, layer);
        }
    }

    // While no cell changes, only squares with leaving tiles need a visit.
    int NextToClear(int from) =>
        !cellsMayChange ? Tiles.Next(SquareMarks.Leaving, from) : from < Tiles.Items.Length ? from : -1;

    void ClearTile(Tile tile, int square)
    {
        tile.Remove();
        TileDestroyed?.Invoke(tile);
        for (int x = tile.Position.X; x < tile.Position.X + tile.Size.X; x++)
            for (int y = tile.Position.Y; y > tile.Position.Y - tile.Size.Y; y--)
                if (Tiles.Contains(x, y)) Tiles[x, y] = null;
        for (int layer = 0; layer < Cells.Layers; layer++)
            if (Cells.Items[square * Cells.Layers + layer] is { } cell) cell.CellArchetype.OnTileDestroyed(cell, tile, this);
    }

    void ClearCell(Cell cell, int layer)
    {
        cell.Remove();
        CellDestroyed?.Invoke(cell);
        for (int x = cell.Position.X; x < cell.Position.X + cell.Size.X; x++)
            for (int y = cell.Position.Y; y > cell.Position.Y - cell.Size.Y; y--)
                if (Cells.Contains(x, y)) Cells[x, y, layer] = null;
    }

    /// <summary>The last tick that began with something moving, or that ran the hooks for rest after a move.</summary>
    uint lastFluxTick;

    bool cellsMayChange = true;

    /// <summary>Whether a piece is changing in several steps.</summary>
    bool inFlux;

    /// <summary>How many running sequences keep the board from resting.</summary>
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

    public bool AllTilesAtRest() => !Tiles.Any(SquareMarks.Busy);

    /// <summary>Whether any square with a cell has no tile.</summary>
    bool AnySquareEmpty()
    {
        for (int i = Tiles.Next(SquareMarks.Empty, 0); i >= 0; i = Tiles.Next(SquareMarks.Empty, i + 1))
            if (Cells.HasHeldCell[i]) return true;
        return false;
    }

    public bool AllCellsAtRest()
    {
        if (!cellsMayChange) return true;
        foreach (var cell in Cells.Items)
            if (cell is not null && (cell.State != CellState.AtRest || cell.Animating)) return false;
        cellsMayChange = false;
        return true;
    }

    /// <summary>Call this when a cell is destroyed or animates. Otherwise, cells aren't checked.</summary>
    internal void NoteCellChange() => cellsMayChange = true;

    public void ToggleBoardInFlux(bool inFlux) => this.inFlux = inFlux;

    /// <summary>Makes the board run another tick before it rests. Call this after changing pieces outside a tick.</summary>
    public void ForceBoardTickBeforeRest() => lastFluxTick = TickCount - 1;

    public void ToggleEORSequence() => EORActive = true;

    /// <summary>Keeps the board from resting until the matching <see cref="PopActiveAnimation"/>.</summary>
    public void PushActiveAnimation() => activeAnimations++;

    public void PopActiveAnimation() => activeAnimations--;

    /// <summary>Changes whose animation is still playing, oldest first. They keep the board from resting.</summary>
    readonly List<PendingChange> pendingChanges = [];

    /// <summary>Makes a change when a tile's animation has ended; at once on a board that isn't shown.</summary>
    /// <remarks>The change belongs to the board: it is made even if the tile has left by then.</remarks>
    public void MakeAfter(TileAnimationEvent request, PendingChange change)
    {
        pendingChanges.Add(change);
        request.Tile.RunAnimation(request, (_, board) => board.MakePending(change), this);
    }

    /// <summary>Makes a change when an animation that belongs to no tile has ended, or at once if it already has.</summary>
    /// <returns>Completes when the change is made.</returns>
    public async Task MakeWhenEnded(Task shown, PendingChange change)
    {
        pendingChanges.Add(change);
        if (shown.IsCompletedSuccessfully)
        {
            MakePending(change);
            return;
        }
        try { await shown; }
        finally
        {
            MakePending(change);
            // Something may match or fall now.
            ForceBoardTickBeforeRest();
        }
    }

    /// <summary>Makes a change after a pause in game time; at once on a board that isn't shown.</summary>
    public void MakeAfterPause(float seconds, PendingChange change) =>
        MakeWhenEnded(FiresEvents ? Animation.WaitDelay(seconds) : Task.CompletedTask, change).Forget();

    void MakePending(PendingChange change)
    {
        // The copy of a tile is notified too, but a copied board has its own changes.
        if (!pendingChanges.Remove(change)) return;
        // A wrongly authored piece must not stop the others or keep the board from resting for ever.
        try { change.Make(this); }
        catch (Exception error) { EngineLog.Exception(error, this); }
    }

    // Converts all before making the first, as that changes what the others look for.
    void MakeCopiedChanges(BoardCopy copy)
    {
        if (copy.Source.pendingChanges.Count == 0) return;
        pendingChanges.AddRange(copy.Source.pendingChanges.Select(change => change.CopyFor(copy)));
        foreach (var change in pendingChanges.ToArray()) MakePending(change);
    }

    // Corrects and reports tiles that a rule has moved in the grid without updating their position.
    void RepairTilePositions()
    {
        Tiles.MayBeMisplaced = false;
        for (int i = 0; i < Tiles.Items.Length; i++)
            if (Tiles.Items[i] is { } tile && tile.Position != Tiles.PlaceOf(i) && tile.Size == Int2.One)
                RepairTilePosition(tile, Tiles.PlaceOf(i));
    }

    void RepairTilePosition(Tile tile, Int2 place)
    {
        EngineLog.Error($"Tile {tile.TileArchetype.Name} at array position ({place.X}, "
            + $"{place.Y}) was incorrectly marked with position {tile.Position}, attempting to repair");
        if (Tiles.Contains(tile.Position) && Tiles[tile.Position] == tile) Tiles[tile.Position] = null;
        tile.Position = place;
    }
}

/// <summary>A change to a board that waits for its animation, such as a hit that follows a flight.</summary>
public abstract class PendingChange
{
    /// <summary>Makes the change, and releases whatever was reserved for it, even if it fails.</summary>
    public abstract void Make(BoardState boardState);

    /// <summary>The same change for a copy of the board, referring to the copy's pieces.</summary>
    public abstract PendingChange CopyFor(BoardCopy copy);
}
