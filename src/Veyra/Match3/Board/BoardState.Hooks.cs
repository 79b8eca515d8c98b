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

    void RunOnTickCallbacks(PieceHooks hooksOfTiles)
    {
        if ((hooksOfTiles & PieceHooks.Tick) != 0)
        {
            for (int i = 0; i < Tiles.Items.Length; i++)
                if (Tiles.Items[i] is { } tile && (tile.Hooks & PieceHooks.Tick) != 0) tile.TileArchetype.OnTick(tile, this);
        }
        CallCells(PieceHooks.Tick, static (cell, board) => cell.CellArchetype.OnTick(cell, board));
        for (int i = 0; i < uniqueArchetypesOnBoard.Count; i++) uniqueArchetypesOnBoard[i].OnBoardTick(this);
    }

    void RunOnTurnCallbacks()
    {
        CallCells(PieceHooks.Turn, static (cell, board) => cell.CellArchetype.OnTurn(cell, board));
        for (int i = 0; i < Tiles.Items.Length; i++)
            if (Tiles.Items[i] is { } tile && (tile.Hooks & PieceHooks.Turn) != 0) tile.TileArchetype.OnTurn(tile, this);
        QueueOnTurnCallbacks = false;
    }

    void NotifyBoardRest()
    {
        foreach (var spawner in Spawners) spawner.SpawnerArchetype.OnBoardRest(spawner, this);
        CallCells(PieceHooks.Rest, static (cell, board) => cell.CellArchetype.OnRest(cell, board));
        if (!Moves.MoveMadeSinceLastRest) return;
        CallCells(PieceHooks.RestAfterMove, static (cell, board) => cell.CellArchetype.OnRestAfterMove(cell, board));
        for (int i = 0; i < uniqueArchetypesOnBoard.Count; i++) uniqueArchetypesOnBoard[i].OnBoardRestAfterMove(this);
        CallCells(PieceHooks.RestAfterMoveLate, static (cell, board) => cell.CellArchetype.OnRestAfterMoveLate(cell, board));
        Moves.MoveMadeSinceLastRest = false;
        // What these hooks changed settles before the next rest.
        lastFluxTick = TickCount;
    }

    /// <summary>Calls a hook of all cells that have made it their own; usually there is none.</summary>
    void CallCells(PieceHooks hook, Action<Cell, BoardState> call)
    {
        if ((Cells.Hooks & hook) == 0) return;
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell && (cell.Hooks & hook) != 0) call(cell, this);
    }
}
