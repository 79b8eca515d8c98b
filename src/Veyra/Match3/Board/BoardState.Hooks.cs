namespace Veyra.Match3;

// Every sweep reads the live grids, so it also reaches whatever a hook adds further on. A piece that covers several squares is
// called once for each.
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
        for (int i = Tiles.Next(SquareMarks.Ticks, 0); i >= 0; i = Tiles.Next(SquareMarks.Ticks, i + 1))
            if (Tiles.Items[i] is { } tile) tile.TileArchetype.OnTick(tile, this);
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

    /// <summary>Calls a hook on all cells that override it; usually there are none.</summary>
    void CallCells(PieceHooks hook, Action<Cell, BoardState> call)
    {
        if ((Cells.Hooks & hook) == 0) return;
        for (int i = 0; i < Cells.Items.Length; i++)
            if (Cells.Items[i] is { } cell && (cell.Hooks & hook) != 0) call(cell, this);
    }

    /// <summary>Raised when several gems are hit together on a board that is shown. Shared by all boards.</summary>
    public static event Action<IReadOnlyList<Tile>>? OnGemGroupDamaged;

    public event Action<Tile>? TileDestroyed;
    public event Action<Tile>? TileDamaged;
    public event Action<Int2>? PositionDamaged;
    public event Action<Cell>? CellDestroyed;
    public event Action<Cell>? CellDamaged;
    public event Action<Bomb_Tile>? BombExploded;

    /// <summary>A piece has given the player more turns.</summary>
    public event Action<int>? OnTurnCountAltered;

    /// <summary>Damages the tile and every cell on a square in play.</summary>
    /// <param name="damageSource">The square from which the hit came.</param>
    /// <returns>The tile that stood there, if any.</returns>
    public Tile? Damage(Int2 position, int amount, Int2? damageSource = null)
    {
        if (!Positioning.IsInPlay(position)) return null;
        var tile = Tiles[position];
        tile?.Damage(amount, this, damageSource);
        for (int layer = 0; layer < Cells.Layers; layer++) Cells[position.X, position.Y, layer]?.Damage(amount, this);
        PositionDamaged?.Invoke(position);
        return tile;
    }

    public void OnTileDamaged(Tile tile) => TileDamaged?.Invoke(tile);

    public void OnCellDamaged(Cell cell) => CellDamaged?.Invoke(cell);

    public void OnBombExploded(Bomb_Tile bomb) => BombExploded?.Invoke(bomb);

    /// <summary>Counts a collected tile towards every enabled goal.</summary>
    public void CollectGoalTile(Tile tile)
    {
        foreach (var goal in Goals)
            if (goal.Enabled) goal.CollectTile(tile);
    }

    /// <inheritdoc cref="CollectGoalTile"/>
    public void CollectGoalCell(Cell cell)
    {
        foreach (var goal in Goals)
            if (goal.Enabled) goal.CollectCell(cell);
    }

    public void AddTurns(int turnCount) => OnTurnCountAltered?.Invoke(turnCount);

    /// <param name="animationsEnabled">Whether the board's view shows anything; copies stay silent.</param>
    public static void InvokeOnGroupTileDamaged(IReadOnlyList<Tile> tilesDamaged, bool animationsEnabled)
    {
        if (animationsEnabled) OnGemGroupDamaged?.Invoke(tilesDamaged);
    }

    public static void OnMatchGemGroupDamaged(TileMatch tileMatch) => OnGemGroupDamaged?.Invoke(tileMatch.Tiles);
}
