using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using static Veyra.Match3.Goal.GoalValidationWrapper;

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
        if (spawnsPerMatch < 1)
            spawnsPerMatch = VeyraServerSettings.SettingsLoaded
                ? VeyraServerSettings.Settings.Match3Settings.EasyModeAutoMatches
                : DefaultSpawnsPerMatch;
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
        foreach (var tile in spawned)
            spawner.AddPendingSpawn(tile.SpawnTick, tile.SpawnPosition, GetRandomColourFactory(spawner, boardState));
        spawned.Clear();
        spawner.LastMatchSpawnCount = spawner.TotalSpawnCount;
    }

    /// <summary>
    /// The first line of three that colourless tiles complete: column by column, each from the bottom, across before down.
    /// </summary>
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

    /// <summary>A gem of no colour yet, which remembers where and when it came.</summary>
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

        public bool HasTag(TileTag _tag) => false;
        public bool CanSwap(BoardState _boardState, Tile _tile, Tile? _other) => true;
        public bool CanTap(Tile _tile) => true;
        public string GetItemCode(Tile _tile) => "";
        public IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile _tile, BoardState _boardState) =>
            [new GoalDestroyInfo(_tile.Position, 0)];
        public int GetGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => 1;

        public void OnSpawned(Tile _tile, BoardState _boardState) { }
        public void OnAttemptSwap(Tile _tile, Tile? _other, BoardState _boardState) { }
        public void OnSwapped(Tile _tile, Tile? _other, BoardState _boardState) { }
        public void OnTapped(Tile _tile, BoardState _boardState) { }
        public void OnFall(Tile _tile, Int2 _previousPosition, BoardState _boardState) { }
        public void OnFallEnd(Tile _tile, BoardState _boardState) { }
        public void OnMatched(Tile _tile, TileMatch _match, BoardState _boardState) { }
        public void OnMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) { }
        public void OnTick(Tile _tile, BoardState _boardState) { }
        public void OnTurn(Tile _tile, BoardState _boardState) { }
        public void OnDamaged(Tile _tile, int _amount, BoardState _boardState) { }
        public void OnDestroyed(Tile _tile, BoardState _boardState) { }
        public void OnBoardTick(BoardState _boardState) { }
        public void OnBoardRestAfterMove(BoardState _boardState) { }
        public void OnBoardSpawned(BoardState _boardState) { }

        public bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
            out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile) =>
            throw new NotImplementedException("No level holds a look-ahead tile.");

        public T GetParameter<T>(int _parameterIndex, string _parameterString) =>
            throw new NotImplementedException("No level holds a look-ahead tile.");
    }

    /// <summary>Stands in for the spawner on the board of its look-ahead.</summary>
    internal sealed class Proxy_Spanwer(Proxy_SpawnerArchetype spawnerArchetype) : ISpawner
    {
        public ISpawnerArchetype SpawnerArchetype => spawnerArchetype;

        public int Priority { get; set; }

        public BoardRegion EntryRegions { get; set; }

        public ISpawner Clone() => throw new NotImplementedException("The board of a look-ahead isn't copied.");
    }

    internal sealed class Proxy_SpawnerArchetype(Proxy_TileFactory tileFactory) : ISpawnerArchetype
    {
        public void OnLevelStart(ISpawner _spawner, BoardState _boardState) { }

        public void OnBoardRest(ISpawner _spawner, BoardState _boardState) { }

        public bool CanSpawn(ISpawner _spawner, Int2 _position, BoardState _boardState) => true;

        public Tile Spawn(ISpawner _spawner, Int2 _position, BoardState _boardState) => tileFactory.CreateTile(_position, _boardState);

        public IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner,
            out ContributionType _contribution) =>
            throw new NotImplementedException("A look-ahead spawner belongs to no level.");
    }

    internal sealed class Proxy_TileFactory : ITileFactory
    {
        /// <summary>In the order in which they were made.</summary>
        public readonly List<ProxyTile> SpawnedTiles = [];

        public readonly ProxyTileArchetype TileArchetype = new();

        public Tile CreateTile(Int2 _position, BoardState _boardState)
        {
            var tile = new ProxyTile(TileArchetype, _position, _boardState.TickCount);
            SpawnedTiles.Add(tile);
            return tile;
        }
    }
}
