namespace Veyra.Match3;

// Every sweep reads the grids as they are at that moment, so what a hook adds further on is seen in the same sweep. A piece
// that covers several squares is called once for each.
public sealed partial class BoardState
{
    void TriggerOnStartCallbacks()
    {
        // The level's own tiles were put on the grid after the board was made.
        RegisterArchetypesOnBoard();
        for (int i = 0; i < Tiles.Items.Length; i++)
            if (Tiles.Items[i] is { } tile) tile.TileArchetype.OnSpawned(tile, this);
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell) cell.CellArchetype.OnSpawned(cell, Tiles.Items[i / Cells.Layers], this);
        for (int i = 0; i < uniqueArchetypesOnBoard.Count; i++) uniqueArchetypesOnBoard[i].OnBoardSpawned(this);
        foreach (var spawner in Spawners) spawner.SpawnerArchetype.OnLevelStart(spawner, this);
    }

    void RunOnTickCallbacks()
    {
        for (int i = 0; i < Tiles.Items.Length; i++)
            if (Tiles.Items[i] is { } tile) tile.TileArchetype.OnTick(tile, this);
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell) cell.CellArchetype.OnTick(cell, this);
        for (int i = 0; i < uniqueArchetypesOnBoard.Count; i++) uniqueArchetypesOnBoard[i].OnBoardTick(this);
    }

    void RunOnTurnCallbacks()
    {
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell) cell.CellArchetype.OnTurn(cell, this);
        for (int i = 0; i < Tiles.Items.Length; i++)
            if (Tiles.Items[i] is { } tile) tile.TileArchetype.OnTurn(tile, this);
        QueueOnTurnCallbacks = false;
    }

    void NotifyBoardRest()
    {
        foreach (var spawner in Spawners) spawner.SpawnerArchetype.OnBoardRest(spawner, this);
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell) cell.CellArchetype.OnRest(cell, this);
        if (!Moves.MoveMadeSinceLastRest) return;
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell) cell.CellArchetype.OnRestAfterMove(cell, this);
        for (int i = 0; i < uniqueArchetypesOnBoard.Count; i++) uniqueArchetypesOnBoard[i].OnBoardRestAfterMove(this);
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell) cell.CellArchetype.OnRestAfterMoveLate(cell, this);
        Moves.MoveMadeSinceLastRest = false;
        // What these hooks changed settles before the next rest.
        lastFluxTick = TickCount;
    }
}
