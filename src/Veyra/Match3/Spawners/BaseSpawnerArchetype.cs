using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A kind of spawner. It keeps no state of any board. Kinds derive from <see cref="SpawnerArchetype{SpawnerType}"/>.</summary>
public abstract partial class BaseSpawnerArchetype : SettingsAsset, ISpawnerArchetype
{
    public abstract void OnLevelStart(ISpawner spawner, BoardState boardState);

    public abstract void OnBoardRest(ISpawner spawner, BoardState boardState);

    public abstract bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState);

    public abstract Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState);

    /// <summary>The class of spawners that this kind works with.</summary>
    public virtual Type GetSpawnerType() => typeof(Spawner);

    public abstract IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner, out ContributionType contribution);
}
