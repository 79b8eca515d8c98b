using Larkspur.GameFramework;

namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>Creates a new and usually harder level from this one, which stays unchanged.</summary>
    /// <param name="difficultyState">The same stream gives the same level.</param>
    /// <param name="randomizeColours">Whether to replace the level's colours at random.</param>
    /// <param name="randomizeOnBoardColours">Whether to recolour the gems that the level places.</param>
    /// <param name="maxReduceTurnsPercent">The largest share of moves that may be removed.</param>
    /// <param name="increaseMechanicsStrengthCount">By how many tiers to upgrade pieces.</param>
    /// <param name="increaseMechanicsStrengthChance">The chance of each piece to be upgraded.</param>
    /// <param name="library">Where to find other factories; defaults to the running service's library.</param>
    public async Task<Match3Level> GenerateLevelVariation(
        RandomStream difficultyState, bool randomizeColours, bool randomizeOnBoardColours, float maxReduceTurnsPercent,
        int increaseMechanicsStrengthCount, float increaseMechanicsStrengthChance, FactoryLibrary? library = null)
    {
        var variation = CopyForVariation();
        difficultyState.Next();
        difficultyState.Next();

        // All random numbers are drawn before the first await, so that load times never affect the level.
        var recoloured = new List<Task>();
        if (randomizeColours) variation.RandomizeAvailableColours(ref difficultyState, recoloured, library);
        if (randomizeOnBoardColours) variation.RandomizeOnBoardColours(ref difficultyState, recoloured, library);
        var strengthState = difficultyState;
        float turnsTaken = maxReduceTurnsPercent * difficultyState.Real() * TurnCount;
        await Task.WhenAll(recoloured);
        if (increaseMechanicsStrengthCount != 0)
            await variation.IncreaseMechanicsStrengths(
                increaseMechanicsStrengthCount, increaseMechanicsStrengthChance, strengthState, library);

        variation.TurnCount -= (int)MathF.Floor(turnsTaken);
        variation.Difficulty = (Match3LevelDifficulty)Math.Min((int)Difficulty + increaseMechanicsStrengthCount,
            (int)Match3LevelDifficulty.superHard);
        Goal[] goals = [.. variation.Goals.Where(goal => goal != null).Select(goal => goal!)];
        variation.Sections = Array.ConvertAll(Sections, section => section.Clone(Goals, goals));
        return variation;
    }

    /// <summary>Upgrades some of the placed pieces, and raises the goals by what the stronger ones contribute.</summary>
    public async Task IncreaseMechanicsStrengths(int increaseCount, float increaseChance, RandomStream state,
        FactoryLibrary? library = null)
    {
        var tilesChosen = Array.ConvertAll(Tiles, _ => state.Real() <= increaseChance);
        var cellsChosen = Array.ConvertAll(Cells, _ => state.Real() <= increaseChance);
        for (int i = 0; i < Tiles.Length; i++)
            if (tilesChosen[i]) Tiles[i].Tile = (TileFactory)await Strengthen(Tiles[i]);
        for (int i = 0; i < Cells.Length; i++)
            if (cellsChosen[i]) Cells[i].Cell = (CellFactory)await Strengthen(Cells[i]);

        async Task<BaseFactory> Strengthen(ILevelTileCell entry)
        {
            var factory = entry.Factory!;
            for (int tier = 0; tier < increaseCount; tier++) factory = await GetNextFactoryTier(factory, library);
            foreach (var goal in Goals)
                if (goal != null) goal.UpgradeGoals(entry, factory, this);
            return factory;
        }
    }

    /// <summary>The next stronger piece, or the same when there is none.</summary>
    static async Task<BaseFactory> GetNextFactoryTier(BaseFactory factory, FactoryLibrary? library)
    {
        if (!factory.nextTierFactory.IsKeyValid) return factory;
        var next = await (library ?? GetTileFactoryLibrary()).GetFactoryFromRuntimeKey(factory.nextTierFactory.Address);
        return next.OrNull() ?? throw new Exception("Factory tier addressable could not be loaded!");
    }

    static FactoryLibrary GetTileFactoryLibrary() => Service.Get<IMatch3Service>().FactoryLibrary;

    /// <summary>A copy that shares nothing that a variation changes.</summary>
    Match3Level CopyForVariation()
    {
        var copy = Clone();
        copy.AvailableColourTiles = [.. AvailableColourTiles];
        copy.InitialSpawnColourTiles = [.. InitialSpawnColourTiles];
        copy.Tiles = [.. Tiles];
        copy.Cells = [.. Cells];
        copy.Goals = Array.ConvertAll(Goals, goal => goal.OrNull()?.CloneForLevel());
        return copy;
    }

    /// <summary>Replaces each of the level's colours with a random one wherever it occurs, keeping its weight.</summary>
    void RandomizeAvailableColours(ref RandomStream state, List<Task> loads, FactoryLibrary? library)
    {
        var keys = new List<(TileColour Colour, int Key)>();
        foreach (var colour in Enum.GetValues<TileColour>())
            if (colour != TileColour.Wildcard) keys.Add((colour, (int)(state.Next() ^ 0x80000000)));
        TileColour[] dealt = [.. keys.OrderBy(entry => entry.Key).Select(entry => entry.Colour)];
        if (AvailableColourTiles.Length > dealt.Length) throw new InvalidOperationException($"{Name} has more colours than there are.");

        var map = new Dictionary<TileColour, TileColour>();
        for (int i = 0; i < AvailableColourTiles.Length; i++)
        {
            if (!map.TryAdd(AvailableColourTiles[i].Colour, dealt[i]))
                throw new InvalidOperationException($"{Name} lists the colour {AvailableColourTiles[i].Colour} twice.");
            AvailableColourTiles[i].Colour = dealt[i];
        }
        for (int i = 0; i < InitialSpawnColourTiles.Length; i++)
            if (map.TryGetValue(InitialSpawnColourTiles[i].Colour, out var colour)) InitialSpawnColourTiles[i].Colour = colour;
        for (int i = 0; i < Goals.Length; i++)
            if (Goals[i] is CollectColourTiles_Goal goal)
                Goals[i] = goal.MakeCopy(
                    goal.Targets.Select(target => target with { Colour = map.GetValueOrDefault(target.Colour, target.Colour) }));
        foreach (var spawner in Spawners) spawner?.ConvertColours(map);
        for (int i = 0; i < Tiles.Length; i++)
            if (Tiles[i].Tile is { } factory && factory.ColourOfPiece is { } colour && map.TryGetValue(colour, out var other))
                loads.Add(SetFactory(i, factory.InColour(other, library ?? GetTileFactoryLibrary())));
    }

    /// <summary>Gives every placed gem a random colour of the level, with one draw per gem.</summary>
    void RandomizeOnBoardColours(ref RandomStream state, List<Task> loads, FactoryLibrary? library)
    {
        for (int i = 0; i < Tiles.Length; i++)
        {
            if (Tiles[i].Tile is not StandardColour_TileFactory { Colour: not TileColour.Wildcard } factory) continue;
            var colour = AvailableColourTiles[state.Index(AvailableColourTiles.Length)].Colour;
            loads.Add(SetFactory(i, factory.InColour(colour, library ?? GetTileFactoryLibrary())));
        }
    }

    async Task SetFactory(int tile, Task<BaseFactory> load) => Tiles[tile].Tile = (TileFactory)await load;
}

/// <summary>The results of playing a level many times.</summary>
public class Match3LevelDifficultyProfile
{
    /// <summary>How many turns each won game took.</summary>
    public List<int> CompletedTurnSamples = [];

    public int RunGames;
    public int TotalShuffles;
    public int TotalTilesDestroyed;

    /// <summary>Games abandoned because they took too long.</summary>
    public int DNFMaxTurnsCount;

    /// <summary>Games abandoned because no move was left.</summary>
    public int DNFUncompletable;

    /// <summary>The <see cref="Match3Level.LayoutHash"/> of the level that was played.</summary>
    public int LevelLayoutHash;

    public int LiveUsersWinCount;
    public int LiveUsersLossCount;
}
