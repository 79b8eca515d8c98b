using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Always makes the same piece.</summary>
public class Standard_SpawnerArchetype : SpawnerArchetype<Spawner>
{
    [Authored] internal TileFactory? tileFactory;

    public TileFactory TileFactory
    {
        get => tileFactory.OrNull() ?? throw new InvalidOperationException($"Tile factory has not been set on: {this}");
        set => tileFactory = value;
    }

    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner spawner, out ContributionType contribution)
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
