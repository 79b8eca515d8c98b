using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A spawner of random gems, and of the gems that its look-ahead has planned.</summary>
public class RandomColour_Spawner : Spawner
{
    Dictionary<(uint Tick, Int2 Position), StandardColour_TileFactory> pendingTileSpawns = [];

    /// <summary>The archetype's factories for the level's colours. Created on the first spawn, like the proxies.</summary>
    [NotAuthored] internal StandardColour_TileFactory[]? AvailableColourFactories;

    [NotAuthored] internal RandomColour_SpawnerArchetype.Proxy_TileFactory? ProxyTileFactory;

    [NotAuthored] internal RandomColour_SpawnerArchetype.Proxy_Spanwer? ProxySpawner;

    [NotAuthored] internal uint TotalSpawnCount;

    /// <summary>The value of <see cref="TotalSpawnCount"/> at the last look-ahead.</summary>
    [NotAuthored] internal uint LastMatchSpawnCount;

    public void AddPendingSpawn(uint tick, Int2 position, StandardColour_TileFactory factory) =>
        pendingTileSpawns[(tick, position)] = factory;

    public void ClearPendingSpawns() => pendingTileSpawns.Clear();

    public bool HasPendingSpawn(uint tick, Int2 position, out StandardColour_TileFactory? factory) =>
        pendingTileSpawns.TryGetValue((tick, position), out factory);

    public void RemovePendingSpawn(uint tick, Int2 position) => pendingTileSpawns.Remove((tick, position));

    /// <summary>The copy keeps the counts, but plans its own gems.</summary>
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

/// <summary>The standard source of gems, with colours by the level's weights. In easy mode it also arranges matches.</summary>
public partial class RandomColour_SpawnerArchetype : SpawnerArchetype<RandomColour_Spawner>
{
    /// <summary>One for each colour that it can create.</summary>
    [Authored] internal StandardColour_TileFactory?[] tileFactories = [];

    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner,
        out ContributionType contribution)
    {
        if (spawner is not RandomColour_Spawner) throw new ArgumentException($"Invalid spawner type! {spawner}");
        contribution = ContributionType.Infinite;
        return [.. tileFactories
            .Where(factory => factory != null
                && level.AvailableColourTiles.Any(colour => colour.Colour == factory.Colour && colour.AmountAvailable > 0))
            .Select(factory => new PossibleFactoryContainer(factory!))];
    }

    protected override void LevelStart(RandomColour_Spawner spawner, BoardState boardState) => spawner.ClearPendingSpawns();

    protected override void BoardRest(RandomColour_Spawner spawner, BoardState boardState) => spawner.ClearPendingSpawns();

    protected override bool CanSpawnTile(RandomColour_Spawner spawner, Int2 position, BoardState boardState) => true;

    protected override Tile SpawnTile(RandomColour_Spawner spawner, Int2 position, BoardState boardState)
    {
        spawner.TotalSpawnCount++;
        if (spawner.ProxySpawner is null || spawner.ProxyTileFactory is null) Prepare(spawner, boardState);
        if (TrySpawnPending(spawner, position, boardState) is { } booked) return booked;
        if (ShouldLookAhead(spawner, boardState))
        {
            LookAhead(spawner, boardState);
            if (TrySpawnPending(spawner, position, boardState) is { } found) return found;
        }
        return SpawnRandom(position, boardState, spawner);
    }

    void Prepare(RandomColour_Spawner spawner, BoardState boardState)
    {
        spawner.ClearPendingSpawns();
        spawner.ProxyTileFactory = new Proxy_TileFactory();
        spawner.ProxySpawner = new Proxy_Spanwer(new Proxy_SpawnerArchetype(spawner.ProxyTileFactory));
        spawner.AvailableColourFactories = [.. tileFactories
            .Where(factory => factory != null && boardState.LevelProperties.AvailableColours.Contains(factory.Colour))
            .Select(factory => factory!)];
    }

    /// <summary>Creates the gem planned for this square and tick, if any. Draws no random number.</summary>
    static Tile? TrySpawnPending(RandomColour_Spawner spawner, Int2 position, BoardState boardState)
    {
        if (!spawner.HasPendingSpawn(boardState.TickCount, position, out var factory)) return null;
        spawner.RemovePendingSpawn(boardState.TickCount, position);
        return factory!.CreateTile(position, boardState, default);
    }

    Tile SpawnRandom(Int2 position, BoardState boardState, RandomColour_Spawner spawner) =>
        GetRandomColourFactory(spawner, boardState).CreateTile(position, boardState, default);

    /// <summary>Draws one random number.</summary>
    StandardColour_TileFactory GetRandomColourFactory(RandomColour_Spawner spawner, BoardState boardState)
    {
        var colour = SelectRandomColour(boardState);
        var factory = boardState.EORActive
            ? Array.Find(tileFactories, factory => factory != null && factory.Colour == colour)
            : GetColourFactory(colour, spawner);
        return factory ?? throw new InvalidOperationException($"Tile factories has not been set for colour: {colour}");
    }

    static StandardColour_TileFactory? GetColourFactory(TileColour colour, RandomColour_Spawner spawner)
    {
        foreach (var factory in spawner.AvailableColourFactories!)
            if (factory.Colour == colour) return factory;
        return null;
    }
}
