using Veyra.Match3;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Tests.Match3;

/// <summary>Feeds the given tiles into the top row, one by one, and then stops.</summary>
sealed class LetterSpawner(IEnumerable<TileFactory> factories, int width) : ISpawner, ISpawnerArchetype
{
    readonly Queue<TileFactory> factories = new(factories);

    public ISpawnerArchetype SpawnerArchetype => this;

    public int Priority => 0;

    public BoardRegion EntryRegions { get; } = new([.. Enumerable.Range(0, width).Select(x => new Int2(x, 0))], Int2.Zero);

    public ISpawner Clone() => new LetterSpawner(factories, width);

    public void OnLevelStart(ISpawner spawner, BoardState boardState) { }

    public void OnBoardRest(ISpawner spawner, BoardState boardState) { }

    public bool CanSpawn(ISpawner spawner, Int2 position, BoardState boardState) => factories.Count > 0;

    public Tile Spawn(ISpawner spawner, Int2 position, BoardState boardState) =>
        factories.Dequeue().CreateTile(position, boardState, default);

    public IReadOnlyList<BaseSpawnerArchetype.PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner,
        out ContributionType contribution)
    {
        contribution = ContributionType.Standard;
        return null;
    }
}
