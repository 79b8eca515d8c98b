using Larkspur.GameFramework;

namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>Makes a new and mostly harder level out of this one, which stays as it is.</summary>
    /// <param name="_difficultyState">The same stream gives the same level.</param>
    /// <param name="_randomizeColours">Whether to deal the level's colours anew.</param>
    /// <param name="_randomizeOnBoardColours">Whether to recolour the gems that the level places.</param>
    /// <param name="_maxReduceTurnsPercent">The largest share of moves that may be taken away.</param>
    /// <param name="_increaseMechanicsStrengthCount">By how many tiers pieces get stronger.</param>
    /// <param name="_increaseMechanicsStrengthChance">The share of pieces that do.</param>
    /// <param name="_library">Where other factories are found; by default that of the running service.</param>
    public async Task<Match3Level> GenerateLevelVariation(RandomStream _difficultyState, bool _randomizeColours, bool _randomizeOnBoardColours,
        float _maxReduceTurnsPercent, int _increaseMechanicsStrengthCount, float _increaseMechanicsStrengthChance, FactoryLibrary? _library = null)
    {
        var variation = CopyForVariation();
        _difficultyState.Next();
        _difficultyState.Next();

        // All draws come before the first wait, so that the time a load takes never changes the level.
        var recoloured = new List<Task>();
        if (_randomizeColours) variation.RandomizeAvailableColours(ref _difficultyState, recoloured, _library);
        if (_randomizeOnBoardColours) variation.RandomizeOnBoardColours(ref _difficultyState, recoloured, _library);
        var strengthState = _difficultyState;
        float turnsTaken = _maxReduceTurnsPercent * _difficultyState.Real() * TurnCount;
        await Task.WhenAll(recoloured);
        if (_increaseMechanicsStrengthCount != 0)
            await variation.IncreaseMechanicsStrengths(_increaseMechanicsStrengthCount, _increaseMechanicsStrengthChance, strengthState, _library);

        variation.TurnCount -= (int)MathF.Floor(turnsTaken);
        variation.Difficulty = (Match3LevelDifficulty)Math.Min((int)Difficulty + _increaseMechanicsStrengthCount, (int)Match3LevelDifficulty.superHard);
        variation.Sections = Array.ConvertAll(Sections, section => section.Clone(Goals, [.. variation.Goals.Where(goal => goal != null).Select(goal => goal!)]));
        return variation;
    }

    /// <summary>Replaces placed pieces by stronger ones, and lets the goals ask for what those give more.</summary>
    public async Task IncreaseMechanicsStrengths(int _increaseCount, float _increaseChance, RandomStream _state, FactoryLibrary? _library = null)
    {
        var tilesChosen = Array.ConvertAll(Tiles, _ => _state.Real() <= _increaseChance);
        var cellsChosen = Array.ConvertAll(Cells, _ => _state.Real() <= _increaseChance);
        for (int i = 0; i < Tiles.Length; i++)
            if (tilesChosen[i]) Tiles[i].Tile = (TileFactory)await Strengthen(Tiles[i]);
        for (int i = 0; i < Cells.Length; i++)
            if (cellsChosen[i]) Cells[i].Cell = (CellFactory)await Strengthen(Cells[i]);

        async Task<BaseFactory> Strengthen(ILevelTileCell entry)
        {
            var factory = entry.Factory!;
            for (int tier = 0; tier < _increaseCount; tier++) factory = await GetNextFactoryTier(factory, _library);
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

    /// <summary>A level of its own: nothing that changes in it is shared.</summary>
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
}
