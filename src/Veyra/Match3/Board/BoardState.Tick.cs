namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>No tick has run yet.</summary>
    public bool FirstTick => TickCount == 0;

    /// <summary>
    /// Runs one tick. What was matched or destroyed leaves, queued tiles come, new matches are taken, tiles fall one step,
    /// spawners fill what is empty, and every piece has its say.
    /// </summary>
    public void Tick()
    {
        var survey = SurveyTiles();
        if (!survey.AllAtRest) lastFluxTick = TickCount;
        // From here on, quiet says that nothing has happened since that look, and nothing was going on then.
        bool quiet = survey.AllAtRest && AllCellsAtRest() && !FirstTick;
        if (!quiet) ClearMatchedAndDestroyed();
        if (FirstTick) TriggerOnStartCallbacks();
        quiet &= !Spawning.SpawnQueuedTiles();
        quiet &= !Matches.FindNewMatches();
        // With a resting tile on every square, none falls and none is missing.
        quiet &= !survey.AnyEmpty;
        if (!quiet)
        {
            Positioning.UpdateFallingTiles();
            Spawning.SpawnNewTiles();
        }
        RunOnTickCallbacks(quiet ? survey.Hooks : PieceHooks.All);
        TickCount++;
        if (QueueOnTurnCallbacks && AtRest) RunOnTurnCallbacks();
        if (AtRest)
        {
            NotifyBoardRest();
            Matches.ResetMatchStreak();
        }
    }

    /// <summary>Runs at least one tick, and then as many as it takes to come to rest.</summary>
    /// <param name="_runAnimations">Whether the view shows what happens; otherwise it finishes every request at once.</param>
    /// <param name="_tickTimeout">Gives up after about so many ticks; 0 never does.</param>
    public void TickUntilRest(bool _runAnimations, int _tickTimeout = 0)
    {
        var view = Animation.BoardView;
        bool animationsEnabled = view.AnimationsEnabled;
        view.AnimationsEnabled = _runAnimations;
        try
        {
            Tick();
            uint start = TickCount;
            while (!AtRest)
            {
                Tick();
                if (_tickTimeout > 0 && TickCount - start > _tickTimeout) break;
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
        for (int i = 0; i < Tiles.Items.Length; i++)
        {
            if (Tiles.Items[i] is { State: not TileState.AtRest, Animating: false } tile
                && (tile.State == TileState.Matched || (tile.State == TileState.Destroyed && tile.DestroyedTick < TickCount)))
                ClearTile(tile, i);
            // Read anew for each square: a tile that leaves may destroy the cells under it.
            if (!cellsMayChange) continue;
            for (int layer = 0; layer < layers; layer++)
                if (Cells.Items[i * layers + layer] is { State: CellState.Destroyed } cell) ClearCell(cell, layer);
        }
    }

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
}
