using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    const int LookAheadTickLimit = 100;

    /// <summary>How many pieces to spawn between two matches if neither the level nor the server says so.</summary>
    const int DefaultSpawnsPerMatch = 5;

    static bool ShouldLookAhead(RandomColour_Spawner spawner, BoardState boardState)
    {
        // Never looks ahead on a copy, as it may contain another spawner's proxy.
        if (!ThreadUtilities.IsEngineMainThread || boardState.IsCopy || boardState.EORActive) return false;
        if (Service.TryGet<IMatch3Service>() is not { EasyModeEnabled: true }) return false;
        int spawnsPerMatch = boardState.LevelProperties.CustomSpawnsPerAutoMatch;
        if (spawnsPerMatch < 1)
            spawnsPerMatch = VeyraServerSettings.SettingsLoaded
                ? VeyraServerSettings.Settings.Match3Settings.EasyModeAutoMatches
                : DefaultSpawnsPerMatch;
        return spawnsPerMatch >= 0 && spawner.TotalSpawnCount - spawner.LastMatchSpawnCount >= (uint)spawnsPerMatch;
    }

    /// <summary>
    /// Lets a copy of the board come to rest with colourless tiles from this spawner. Plans the matching colour for those in the
    /// first line that they can complete, and random colours for all others.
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
        foreach (var tile in spawned)
            spawner.AddPendingSpawn(tile.SpawnTick, tile.SpawnPosition, GetRandomColourFactory(spawner, boardState));
        spawned.Clear();
        spawner.LastMatchSpawnCount = spawner.TotalSpawnCount;
    }

    /// <summary>
    /// The first line of three that colourless tiles complete: column by column, from the bottom up, horizontal before vertical.
    /// </summary>
    static (StandardColour_TileFactory Factory, List<ProxyTile> Line)? FindPotentialMatch(BoardState copy, RandomColour_Spawner spawner)
    {
        for (int x = 0; x < copy.Tiles.Width; x++)
        {
            for (int y = copy.Tiles.Height - 1; y >= 0; y--)
            {
                // A horizontal line in the top row never counts.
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

    /// <summary>A gem without a colour yet, which remembers where and when it spawned.</summary>
    internal sealed class ProxyTile(ITileArchetype archetype, Int2 position, uint spawnTick)
        : Tile(archetype, position, 1, Int2.One, default)
    {
        public readonly Int2 SpawnPosition = position;
        public readonly uint SpawnTick = spawnTick;
    }

    /// <summary>Tiles that fall and fill squares but have no colour, so they never match.</summary>
    internal sealed class ProxyTileArchetype : ITileArchetype
    {
        public string Name => "";
        public bool CanFall => true;
        public TileSwapType SwapType => TileSwapType.Fixed;
        public bool TakesDamage => true;
        public bool PreventBombDamagePropogation => false;
        public bool CollectGoalWhenRemoved => false;
        public bool CollectGoalWhenDamaged => false;
        public bool HasSharedGoalDistance => false;
        public bool FullyDestroyedByStapler => true;
        public string OnDamagedEvent => "";
        public string OnDestroyedEvent => "";
        public bool ValidateMissing => false;

        public bool HasTag(TileTag tag) => false;
        public bool CanSwap(BoardState boardState, Tile tile, Tile? other) => true;
        public bool CanTap(Tile tile) => true;
        public string GetItemCode(Tile tile) => "";
        public IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile tile, BoardState boardState) =>
            [new GoalDestroyInfo(tile.Position, 0)];
        public int GetGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount) => 1;

        public void OnSpawned(Tile tile, BoardState boardState) { }
        public void OnAttemptSwap(Tile tile, Tile? other, BoardState boardState) { }
        public void OnSwapped(Tile tile, Tile? other, BoardState boardState) { }
        public void OnTapped(Tile tile, BoardState boardState) { }
        public void OnFall(Tile tile, Int2 previousPosition, BoardState boardState) { }
        public void OnFallEnd(Tile tile, BoardState boardState) { }
        public void OnMatched(Tile tile, TileMatch match, BoardState boardState) { }
        public void OnMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState) { }
        public void OnTick(Tile tile, BoardState boardState) { }
        public void OnTurn(Tile tile, BoardState boardState) { }
        public void OnDamaged(Tile tile, int amount, BoardState boardState) { }
        public void OnDestroyed(Tile tile, BoardState boardState) { }
        public void OnBoardTick(BoardState boardState) { }
        public void OnBoardRestAfterMove(BoardState boardState) { }
        public void OnBoardSpawned(BoardState boardState) { }

        public bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
            out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile) =>
            throw new NotImplementedException("No level holds a look-ahead tile.");

        public T GetParameter<T>(int parameterIndex, string parameterString) =>
            throw new NotImplementedException("No level holds a look-ahead tile.");
    }

    /// <summary>Replaces the spawner on the board used to look ahead.</summary>
    internal sealed class Proxy_Spanwer(Proxy_SpawnerArchetype spawnerArchetype) : ISpawner
    {
        public ISpawnerArchetype SpawnerArchetype => spawnerArchetype;

        public int Priority { get; set; }

        public BoardRegion EntryRegions { get; set; }

        public ISpawner Clone() => throw new NotImplementedException("The board of a look-ahead isn't copied.");
    }

    internal sealed class Proxy_SpawnerArchetype(Proxy_TileFactory tileFactory) : ISpawnerArchetype
    {
        public void OnLevelStart(ISpawner spawner, BoardState boardState) { }

        public void OnBoardRest(ISpawner spawner, BoardState boardState) { }

        public bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState) => true;

        public Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState) => tileFactory.CreateTile(position, boardState);

        public IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner,
            out ContributionType contribution) =>
            throw new NotImplementedException("A look-ahead spawner belongs to no level.");
    }

    internal sealed class Proxy_TileFactory : ITileFactory
    {
        /// <summary>In spawn order.</summary>
        public readonly List<ProxyTile> SpawnedTiles = [];

        public readonly ProxyTileArchetype TileArchetype = new();

        public Tile CreateTile(Int2 position, BoardState boardState)
        {
            var tile = new ProxyTile(TileArchetype, position, boardState.TickCount);
            SpawnedTiles.Add(tile);
            return tile;
        }
    }
}
