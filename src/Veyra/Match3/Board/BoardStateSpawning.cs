namespace Veyra.Match3;

/// <summary>Puts new tiles on a board: those that rules create for a certain square, and those with which spawners fill it up.</summary>
public sealed class BoardStateSpawning(BoardState boardState)
{
    readonly BoardState boardState = boardState;

    /// <summary>Tiles waiting for their square to become empty, oldest first.</summary>
    readonly List<Tile> spawnQueue = [];

    /// <summary>Whether no queued tile could be placed the last time. The board may rest meanwhile.</summary>
    public bool TileSpawnsStalled { get; set; }

    /// <summary>Whether spawners create tiles. Queued tiles are placed in any case.</summary>
    public bool SpawningEnabled { get; set; } = true;

    public bool NoPendingSpawns => spawnQueue.Count == 0 || TileSpawnsStalled;

    /// <summary>Queues a tile for the square at its position.</summary>
    public void SpawnTile(Tile tile)
    {
        spawnQueue.Add(tile);
        TileSpawnsStalled = false;
    }

    public bool SpawnQueueHasPendingTileAtPos(Int2 position)
    {
        foreach (var tile in spawnQueue)
            if (tile.Position == position) return true;
        return false;
    }

    /// <summary>Places those queued tiles whose square is empty.</summary>
    /// <returns>Whether any was placed.</returns>
    public bool SpawnQueuedTiles()
    {
        bool placed = false;
        for (int i = 0; i < spawnQueue.Count;)
        {
            var tile = spawnQueue[i];
            if (boardState.Tiles[tile.Position] is not null)
            {
                i++;
                continue;
            }
            spawnQueue.RemoveAt(i);
            Place(tile);
            boardState.RegisterArchetypeOnBoard(tile.TileArchetype);
            ShowSpawned(tile, tile.State == TileState.Falling);
            tile.TileArchetype.OnSpawned(tile, boardState);
            placed = true;
        }
        if (!placed) TileSpawnsStalled = true;
        return placed;
    }

    void Place(Tile tile)
    {
        boardState.Tiles[tile.Position] = tile;
        tile.State = tile.FallsByKind && boardState.Positioning.TileCanFall(tile) ? TileState.Falling : TileState.AtRest;
    }

    void ShowSpawned(Tile tile, bool fallsAfterwards) =>
        tile.RunAnimation(new(AnimationType.TileSpawned, tile), fallsAfterwards ? FallFromWhereItStands : null, boardState);

    static readonly Action<Tile, BoardState> FallFromWhereItStands = static (tile, board) => tile.Fall(tile.Position, board);

    /// <summary>Fills empty squares from the spawners that feed them, unless a tile from a neighbouring spawner will fall there.</summary>
    public void SpawnNewTiles()
    {
        if (!SpawningEnabled) return;
        var tiles = boardState.Tiles;
        for (int i = tiles.Next(SquareMarks.Empty, 0); i >= 0; i = tiles.Next(SquareMarks.Empty, i + 1))
            if (boardState.Cells.HasHeldCell[i]) SpawnNewTile(tiles.PlaceOf(i));
    }

    public bool ValidSpawnerAtPosition(Int2 pos) => FindSpawner(pos) is not null;

    /// <summary>Whether a spawner's tile will fall from its own square straight to the target.</summary>
    public bool PositionHasSpawnerAndFeedsTargetPos(Int2 spawnerPos, Int2 targetPos)
    {
        if (boardState.Positioning.GetCellAtPosition(spawnerPos, true) is not { } cell) return false;
        if (DirectionUtils.AddDirection(spawnerPos, cell.Gravity) != targetPos) return false;
        if (boardState.Tiles[spawnerPos] is { } tile && (tile.Frozen || !tile.FallsByKind)) return false;
        return ValidSpawnerAtPosition(spawnerPos) && !boardState.Positioning.IsWallBetweenPositions(spawnerPos, targetPos);
    }

    public bool NoUnimpededSpawnersAbovePosition(Int2 pos)
    {
        // Gravity is never diagonal, so no corner feeds a square.
        foreach (var step in DirectionUtils.DirectionVectors)
            if (PositionHasSpawnerAndFeedsTargetPos(pos + step, pos)) return false;
        return true;
    }

    void SpawnNewTile(Int2 position)
    {
        if (!HasFreeCell(position) || FindSpawner(position) is not { } spawner) return;
        if (SpawnQueueHasPendingTileAtPos(position) || !NoUnimpededSpawnersAbovePosition(position)) return;
        var tile = spawner.SpawnerArchetype.Spawn(spawner, position, boardState);
        Place(tile);
        ShowSpawned(tile, fallsAfterwards: true);
        tile.TileArchetype.OnSpawned(tile, boardState);
        boardState.RegisterArchetypeOnBoard(tile.TileArchetype);
    }

    // Whether the square has a cell that can hold tiles and that no falling tile has claimed.
    bool HasFreeCell(Int2 position)
    {
        foreach (var cell in boardState.Cells.At(position))
            if (cell is { AllowTiles: true } && !cell.IsClaimedByTile(null)) return true;
        return false;
    }

    ISpawner? FindSpawner(Int2 position)
    {
        foreach (var spawner in boardState.Spawners)
            if (spawner.EntryRegions.ContainsPoint(position) && spawner.SpawnerArchetype.CanSpawn(spawner, position, boardState))
                return spawner;
        return null;
    }
}
