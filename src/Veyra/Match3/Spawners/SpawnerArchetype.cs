using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>An archetype that keeps its state in its own class of spawners.</summary>
public abstract class SpawnerArchetype<SpawnerType> : BaseSpawnerArchetype where SpawnerType : Spawner
{
    public sealed override void OnLevelStart(ISpawner spawner, BoardState boardState) => LevelStart((SpawnerType)spawner, boardState);

    public sealed override void OnBoardRest(ISpawner spawner, BoardState boardState) => BoardRest((SpawnerType)spawner, boardState);

    public sealed override bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState) =>
        CanSpawnTile((SpawnerType)spawner, position, boardState);

    public sealed override Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState) =>
        SpawnTile((SpawnerType)spawner, position, boardState);

    public override Type GetSpawnerType() => typeof(SpawnerType);

    protected abstract void LevelStart(SpawnerType spawner, BoardState boardState);

    protected abstract void BoardRest(SpawnerType spawner, BoardState boardState);

    protected abstract bool CanSpawnTile(SpawnerType spawner, Int2 position, BoardState boardState);

    protected abstract Tile SpawnTile(SpawnerType spawner, Int2 position, BoardState boardState);

    /// <summary>
    /// Draws one of the level's colours by weight, or one of all seven during the end-of-round bonus. Uses the board's spawner
    /// stream.
    /// </summary>
    protected static TileColour SelectRandomColour(BoardState boardState)
    {
        if (boardState.EORActive) return TileColourUtils.AllColours[boardState.SpawnerRandom.Index(TileColourUtils.AllColours.Length)];

        var colours = boardState.LevelProperties.ColourWeights;
        float sum = 0;
        foreach (var colour in colours) sum += colour.AmountAvailable;
        float target = sum * boardState.SpawnerRandom.Real();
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
    /// <summary>Called once per board, before anything spawns.</summary>
    void OnLevelStart(ISpawner spawner, BoardState boardState);

    /// <summary>Called at the end of every tick in which the board is at rest.</summary>
    void OnBoardRest(ISpawner spawner, BoardState boardState);

    /// <summary>Whether it would feed a square. Called often, even for falling tiles: changes nothing, uses no random number.</summary>
    bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState);

    /// <summary>Creates a tile, which the board then puts in place.</summary>
    Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState);

    /// <summary>What such a spawner may create in a level, for goal validation. Null if nothing.</summary>
    IReadOnlyList<BaseSpawnerArchetype.PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner,
        out ContributionType contribution);
}

/// <summary>A kind of spawner, which keeps no board state. Subclasses derive from <see cref="SpawnerArchetype{SpawnerType}"/>.</summary>
public abstract class BaseSpawnerArchetype : SettingsAsset, ISpawnerArchetype
{
    public abstract void OnLevelStart(ISpawner spawner, BoardState boardState);

    public abstract void OnBoardRest(ISpawner spawner, BoardState boardState);

    public abstract bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState);

    public abstract Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState);

    /// <summary>The class of spawner that this archetype works with.</summary>
    public virtual Type GetSpawnerType() => typeof(Spawner);

    public abstract IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner,
        out ContributionType contribution);

    /// <summary>One piece that a spawner may create.</summary>
    public readonly record struct PossibleFactoryContainer(BaseFactory factory, string[]? parameters = null);
}

/// <summary>Always creates the same piece.</summary>
public class Standard_SpawnerArchetype : SpawnerArchetype<Spawner>
{
    [Authored] internal TileFactory? tileFactory;

    public TileFactory TileFactory
    {
        get => tileFactory.OrNull() ?? throw new InvalidOperationException($"Tile factory has not been set on: {this}");
        set => tileFactory = value;
    }

    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner,
        out ContributionType contribution)
    {
        contribution = ContributionType.Infinite;
        return tileFactory == null ? null : [new PossibleFactoryContainer(tileFactory)];
    }

    protected override void LevelStart(Spawner spawner, BoardState boardState) { }

    protected override void BoardRest(Spawner spawner, BoardState boardState) { }

    protected override bool CanSpawnTile(Spawner spawner, Int2 position, BoardState boardState) => true;

    protected override Tile SpawnTile(Spawner spawner, Int2 position, BoardState boardState) =>
        TileFactory.CreateTile(position, boardState, new Match3Level.LevelTile { CreationSource = Match3Level.CreationSource.Spawner });
}
