namespace Veyra.Match3;

public sealed partial class BoardStateSpawning
{
    /// <summary>Fills empty squares from the spawners that feed them, unless a tile from a spawner beside will fall there.</summary>
    public void SpawnNewTiles()
    {
        if (!SpawningEnabled) return;
        var tiles = boardState.Tiles.Items;
        for (int i = 0; i < tiles.Length; i++)
            if (tiles[i] is null) SpawnNewTile(new(i / boardState.Tiles.Height, i % boardState.Tiles.Height));
    }

    public bool ValidSpawnerAtPosition(Int2 _pos) => FindSpawner(_pos) is not null;

    /// <summary>Whether a spawner's tile will fall from its own square straight to the target.</summary>
    public bool PositionHasSpawnerAndFeedsTargetPos(Int2 _spawnerPos, Int2 _targetPos)
    {
        if (boardState.Positioning.GetCellAtPosition(_spawnerPos, true) is not { } cell) return false;
        if (DirectionUtils.AddDirection(_spawnerPos, cell.Gravity) != _targetPos) return false;
        if (boardState.Tiles[_spawnerPos] is { } tile && (tile.Frozen || !tile.TileArchetype.CanFall)) return false;
        return ValidSpawnerAtPosition(_spawnerPos) && !boardState.Positioning.IsWallBetweenPositions(_spawnerPos, _targetPos);
    }

    public bool NoUnimpededSpawnersAbovePosition(Int2 _pos)
    {
        // Gravity goes straight, so no corner feeds a square.
        foreach (var step in DirectionUtils.DirectionVectors)
            if (PositionHasSpawnerAndFeedsTargetPos(_pos + step, _pos)) return false;
        return true;
    }

    void SpawnNewTile(Int2 position)
    {
        if (!HasFreeCell(position) || SpawnQueueHasPendingTileAtPos(position) || !NoUnimpededSpawnersAbovePosition(position)) return;
        if (FindSpawner(position) is not { } spawner) return;
        var tile = spawner.SpawnerArchetype.Spawn(spawner, position, boardState);
        Place(tile);
        ShowSpawned(tile, fallsAfterwards: true);
        tile.TileArchetype.OnSpawned(tile, boardState);
        boardState.RegisterArchetypeOnBoard(tile.TileArchetype);
    }

    // One on which tiles stand and that no falling tile has claimed.
    bool HasFreeCell(Int2 position)
    {
        foreach (var cell in boardState.Cells.At(position))
            if (cell is { ExtendedFallTile: null, CellArchetype.AllowTiles: true }) return true;
        return false;
    }

    ISpawner? FindSpawner(Int2 position)
    {
        foreach (var spawner in boardState.Spawners)
            if (spawner.EntryRegions.ContainsPoint(position) && spawner.SpawnerArchetype.CanSpawn(spawner, position, boardState)) return spawner;
        return null;
    }
}
