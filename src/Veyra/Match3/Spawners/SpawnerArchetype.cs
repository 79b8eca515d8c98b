using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A kind of spawner that keeps its state in a record of its own class.</summary>
public abstract class SpawnerArchetype<SpawnerType> : BaseSpawnerArchetype where SpawnerType : Spawner
{
    public sealed override void OnLevelStart(ISpawner _spawner, BoardState _boardState) => LevelStart((SpawnerType)_spawner, _boardState);

    public sealed override void OnBoardRest(ISpawner _spawner, BoardState _boardState) => BoardRest((SpawnerType)_spawner, _boardState);

    public sealed override bool CanSpawn(ISpawner _spawner, Int2 _position, BoardState _boardState) =>
        CanSpawnTile((SpawnerType)_spawner, _position, _boardState);

    public sealed override Tile Spawn(ISpawner _spawner, Int2 _position, BoardState _boardState) =>
        SpawnTile((SpawnerType)_spawner, _position, _boardState);

    public override Type GetSpawnerType() => typeof(SpawnerType);

    protected abstract void LevelStart(SpawnerType _spawner, BoardState _boardState);

    protected abstract void BoardRest(SpawnerType _spawner, BoardState _boardState);

    protected abstract bool CanSpawnTile(SpawnerType _spawner, Int2 _position, BoardState _boardState);

    protected abstract Tile SpawnTile(SpawnerType _spawner, Int2 _position, BoardState _boardState);

    /// <summary>
    /// One draw among the level's colours by their weights; during the end-of-round bonus one among all seven. It comes from
    /// the board's spawner stream.
    /// </summary>
    protected static TileColour SelectRandomColour(BoardState _boardState)
    {
        if (_boardState.EORActive) return TileColourUtils.AllColours[_boardState.SpawnerRandom.Index(TileColourUtils.AllColours.Length)];

        var colours = _boardState.LevelProperties.ColourWeights;
        float sum = 0;
        foreach (var colour in colours) sum += colour.AmountAvailable;
        float target = sum * _boardState.SpawnerRandom.Real();
        float running = 0;
        foreach (var colour in colours)
        {
            running += colour.AmountAvailable;
            if (running > target) return colour.Colour;
        }
        return colours[0].Colour;
    }
}

/// <summary>What all spawners of one kind do.</summary>
public interface ISpawnerArchetype
{
    /// <summary>Once for each board, before anything spawns.</summary>
    void OnLevelStart(ISpawner _spawner, BoardState _boardState);

    /// <summary>At the end of every tick in which the board is at rest.</summary>
    void OnBoardRest(ISpawner _spawner, BoardState _boardState);

    /// <summary>Whether a square would be fed. Asked often, also by falling tiles: it changes nothing and draws nothing.</summary>
    bool CanSpawn(ISpawner _spawner, Int2 _position, BoardState _boardState);

    /// <summary>A new tile, which the board puts in its place.</summary>
    Tile Spawn(ISpawner _spawner, Int2 _position, BoardState _boardState);

    /// <summary>What such a spawner may make in a level, for the check of its goals. Null when that is nothing.</summary>
    IReadOnlyList<BaseSpawnerArchetype.PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner,
        out ContributionType _contribution);
}

/// <summary>A kind of spawner. It keeps no state of any board. Kinds derive from <see cref="SpawnerArchetype{SpawnerType}"/>.</summary>
public abstract class BaseSpawnerArchetype : SettingsAsset, ISpawnerArchetype
{
    public abstract void OnLevelStart(ISpawner _spawner, BoardState _boardState);

    public abstract void OnBoardRest(ISpawner _spawner, BoardState _boardState);

    public abstract bool CanSpawn(ISpawner _spawner, Int2 _position, BoardState _boardState);

    public abstract Tile Spawn(ISpawner _spawner, Int2 _position, BoardState _boardState);

    /// <summary>The class of spawners that this kind works with.</summary>
    public virtual Type GetSpawnerType() => typeof(Spawner);

    public abstract IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner,
        out ContributionType _contribution);

    /// <summary>One thing that a spawner may make.</summary>
    public readonly record struct PossibleFactoryContainer(BaseFactory factory, string[]? parameters = null);
}

/// <summary>Always makes the same piece.</summary>
public class Standard_SpawnerArchetype : SpawnerArchetype<Spawner>
{
    [Authored] internal TileFactory? tileFactory;

    public TileFactory TileFactory
    {
        get => tileFactory.OrNull() ?? throw new InvalidOperationException($"Tile factory has not been set on: {this}");
        set => tileFactory = value;
    }

    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner,
        out ContributionType _contribution)
    {
        _contribution = ContributionType.Infinite;
        return tileFactory == null ? null : [new PossibleFactoryContainer(tileFactory)];
    }

    protected override void LevelStart(Spawner _spawner, BoardState _boardState) { }

    protected override void BoardRest(Spawner _spawner, BoardState _boardState) { }

    protected override bool CanSpawnTile(Spawner _spawner, Int2 _position, BoardState _boardState) => true;

    protected override Tile SpawnTile(Spawner _spawner, Int2 _position, BoardState _boardState) =>
        TileFactory.CreateTile(_position, _boardState, new Match3Level.LevelTile { CreationSource = Match3Level.CreationSource.Spawner });
}
