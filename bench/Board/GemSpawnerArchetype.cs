using Veyra.Match3;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Bench;

/// <summary>Spawns gems in random colours, weighted by the level, and nothing else.</summary>
public sealed class GemSpawnerArchetype : SpawnerArchetype<Spawner>
{
    [NotAuthored] public IReadOnlyDictionary<TileColour, StandardColour_TileFactory> Factories =
        new Dictionary<TileColour, StandardColour_TileFactory>();

    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner,
        out ContributionType contribution)
    {
        contribution = ContributionType.Infinite;
        return null;
    }

    protected override void LevelStart(Spawner spawner, BoardState boardState) { }

    protected override void BoardRest(Spawner spawner, BoardState boardState) { }

    protected override bool CanSpawnTile(Spawner spawner, Int2 position, BoardState boardState) => true;

    protected override Tile SpawnTile(Spawner spawner, Int2 position, BoardState boardState) =>
        Factories[SelectRandomColour(boardState)].CreateTile(position, boardState,
            new() { CreationSource = Match3Level.CreationSource.Spawner });
}
