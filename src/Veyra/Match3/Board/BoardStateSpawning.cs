namespace Veyra.Match3;

/// <summary>Puts new tiles on a board: those that rules have made for a place, and those with which spawners fill it up.</summary>
public sealed partial class BoardStateSpawning(BoardState _boardState)
{
    readonly BoardState boardState = _boardState;

    /// <summary>Tiles that wait until their place is empty, oldest first.</summary>
    readonly List<Tile> spawnQueue = [];

    /// <summary>No queued tile found its place empty the last time. The board may rest meanwhile.</summary>
    public bool TileSpawnsStalled { get; set; }

    /// <summary>Whether spawners make tiles. Queued ones come in any case.</summary>
    public bool SpawningEnabled { get; set; } = true;

    public bool NoPendingSpawns => spawnQueue.Count == 0 || TileSpawnsStalled;

    /// <summary>Queues a tile for the square at which it says to be.</summary>
    public void SpawnTile(Tile _tile)
    {
        spawnQueue.Add(_tile);
        TileSpawnsStalled = false;
    }

    public bool SpawnQueueHasPendingTileAtPos(Int2 _position)
    {
        foreach (var tile in spawnQueue)
            if (tile.Position == _position) return true;
        return false;
    }

    /// <summary>Places those queued tiles whose square is empty.</summary>
    /// <returns>Whether there was one.</returns>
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
        tile.State = tile.TileArchetype.CanFall && boardState.Positioning.TileCanFall(tile) ? TileState.Falling : TileState.AtRest;
    }

    void ShowSpawned(Tile tile, bool fallsAfterwards) =>
        tile.RunAnimation(new(AnimationType.TileSpawned, tile), fallsAfterwards ? FallFromWhereItStands : null, boardState);

    static readonly Action<Tile, BoardState> FallFromWhereItStands = static (tile, board) => tile.Fall(tile.Position, board);
}
