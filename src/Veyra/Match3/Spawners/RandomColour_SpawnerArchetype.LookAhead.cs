using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;

namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    const int LookAheadTickLimit = 100;

    /// <summary>How many pieces lie between two matches where neither level nor server says so.</summary>
    const int DefaultSpawnsPerMatch = 5;

    static bool ShouldLookAhead(RandomColour_Spawner spawner, BoardState boardState)
    {
        // A copy is never copied again for this: it may hold the proxy of another spawner.
        if (!ThreadUtilities.IsEngineMainThread || boardState.IsCopy || boardState.EORActive) return false;
        if (Service.TryGet<IMatch3Service>() is not { EasyModeEnabled: true }) return false;
        int spawnsPerMatch = boardState.LevelProperties.CustomSpawnsPerAutoMatch;
        if (spawnsPerMatch < 1) spawnsPerMatch = VeyraServerSettings.SettingsLoaded ? VeyraServerSettings.Settings.Match3Settings.EasyModeAutoMatches : DefaultSpawnsPerMatch;
        return spawnsPerMatch >= 0 && spawner.TotalSpawnCount - spawner.LastMatchSpawnCount >= (uint)spawnsPerMatch;
    }

    /// <summary>
    /// Lets a copy of the board come to rest with colourless tiles from this spawner, and books for them the colour with which
    /// they complete a line. The others of them get a random colour now.
    /// </summary>
    internal void LookAhead(RandomColour_Spawner spawner, BoardState boardState)
    {
        spawner.ClearPendingSpawns();
        var copy = boardState.Clone();
        var proxy = spawner.ProxySpawner!;
        proxy.EntryRegions = spawner.EntryRegions;
        proxy.Priority = spawner.Priority;
        copy.Spawners[Array.IndexOf(boardState.Spawners, spawner)] = proxy;
        var spawned = spawner.ProxyTileFactory!.SpawnedTiles;
        spawned.Clear();
        copy.TickUntilRest(false, LookAheadTickLimit);

        if (FindPotentialMatch(copy, spawner) is var (factory, line))
        {
            foreach (var tile in line)
            {
                spawned.Remove(tile);
                spawner.AddPendingSpawn(tile.SpawnTick, tile.SpawnPosition, factory);
            }
        }
        foreach (var tile in spawned) spawner.AddPendingSpawn(tile.SpawnTick, tile.SpawnPosition, GetRandomColourFactory(spawner, boardState));
        spawned.Clear();
        spawner.LastMatchSpawnCount = spawner.TotalSpawnCount;
    }

    /// <summary>The first line of three that colourless tiles complete: column by column, each from the bottom, across before down.</summary>
    static (StandardColour_TileFactory Factory, List<ProxyTile> Line)? FindPotentialMatch(BoardState copy, RandomColour_Spawner spawner)
    {
        for (int x = 0; x < copy.Tiles.Width; x++)
        {
            for (int y = copy.Tiles.Height - 1; y >= 0; y--)
            {
                // The top row is never a line across.
                if (y != 0 && FindLine(copy, new Int2(x, y), new Int2(1, 0), spawner) is { } across) return across;
                if (FindLine(copy, new Int2(x, y), new Int2(0, 1), spawner) is { } down) return down;
            }
        }
        return null;
    }

    static (StandardColour_TileFactory, List<ProxyTile>)? FindLine(BoardState copy, Int2 start, Int2 step, RandomColour_Spawner spawner)
    {
        TileColour? colour = null;
        int proxies = 0;
        for (int i = 0; i < 3; i++)
        {
            var position = start + step * i;
            if (!copy.Tiles.Contains(position)) return null;
            switch (copy.Tiles[position])
            {
                case ProxyTile: proxies++; break;
                case StandardColour_Tile gem when colour is null || colour == gem.Colour: colour = gem.Colour; break;
                default: return null;
            }
        }
        if (proxies == 0 || colour is null || GetColourFactory(colour.Value, spawner) is not { } factory) return null;
        var line = new List<ProxyTile>();
        for (int i = 0; i < 3; i++)
            if (copy.Tiles[start + step * i] is ProxyTile proxy) line.Add(proxy);
        return (factory, line);
    }
}
