namespace Veyra.Match3;

/// <summary>A spawner of random gems, with the gems that its look-ahead has booked.</summary>
public class RandomColour_Spawner : Spawner
{
    Dictionary<(uint Tick, Int2 Position), StandardColour_TileFactory> pendingTileSpawns = [];

    /// <summary>The archetype's factories in the level's colours; made on the first spawn, as are the proxies.</summary>
    [NotAuthored] internal StandardColour_TileFactory[]? AvailableColourFactories;

    [NotAuthored] internal RandomColour_SpawnerArchetype.Proxy_TileFactory? ProxyTileFactory;

    [NotAuthored] internal RandomColour_SpawnerArchetype.Proxy_Spanwer? ProxySpawner;

    [NotAuthored] internal uint TotalSpawnCount;

    /// <summary>What <see cref="TotalSpawnCount"/> was at the last look-ahead.</summary>
    [NotAuthored] internal uint LastMatchSpawnCount;

    public void AddPendingSpawn(uint _tick, Int2 _position, StandardColour_TileFactory _factory) => pendingTileSpawns[(_tick, _position)] = _factory;

    public void ClearPendingSpawns() => pendingTileSpawns.Clear();

    public bool HasPendingSpawn(uint _tick, Int2 _position, out StandardColour_TileFactory? _factory) => pendingTileSpawns.TryGetValue((_tick, _position), out _factory);

    public void RemovePendingSpawn(uint _tick, Int2 _position) => pendingTileSpawns.Remove((_tick, _position));

    /// <summary>The copy goes on counting but books for itself.</summary>
    public override Spawner Clone()
    {
        var copy = (RandomColour_Spawner)base.Clone();
        copy.AvailableColourFactories = null;
        copy.ProxyTileFactory = null;
        copy.ProxySpawner = null;
        copy.pendingTileSpawns = [];
        return copy;
    }
}
