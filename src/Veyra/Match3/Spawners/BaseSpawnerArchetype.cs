using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A kind of spawner. It keeps no state of any board. Kinds derive from <see cref="SpawnerArchetype{SpawnerType}"/>.</summary>
public abstract partial class BaseSpawnerArchetype : SettingsAsset, ISpawnerArchetype
{
    public abstract void OnLevelStart(ISpawner _spawner, BoardState _boardState);

    public abstract void OnBoardRest(ISpawner _spawner, BoardState _boardState);

    public abstract bool CanSpawn(ISpawner _spawner, Int2 _position, BoardState _boardState);

    public abstract Tile Spawn(ISpawner _spawner, Int2 _position, BoardState _boardState);

    /// <summary>The class of spawners that this kind works with.</summary>
    public virtual Type GetSpawnerType() => typeof(Spawner);

    public abstract IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner, out ContributionType _contribution);
}
