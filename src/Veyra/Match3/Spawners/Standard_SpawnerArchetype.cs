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

    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner, out ContributionType _contribution)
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
