using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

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
    IReadOnlyList<BaseSpawnerArchetype.PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner, out ContributionType _contribution);
}
