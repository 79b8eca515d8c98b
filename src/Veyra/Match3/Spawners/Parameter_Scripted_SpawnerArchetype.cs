using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Brings a level the tiles that its spawners list, with the placement values that stand there.</summary>
public class Parameter_Scripted_SpawnerArchetype : SpawnerArchetype<Parameter_Scripted_Spawner>
{
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner, out ContributionType _contribution)
    {
        if (_spawner is not Parameter_Scripted_Spawner spawner)
            throw new ArgumentException($"Invalid spawner type, found {_spawner} expected {typeof(Parameter_Scripted_Spawner)}");
        _contribution = ContributionType.MoreThanNeeded;
        return [.. (spawner.FactoryWithProperties.propertyConfigurations ?? [])
            .Where(entry => entry.factory != null)
            .Select(entry => new PossibleFactoryContainer(entry.factory!, entry.properties))];
    }

    protected override void LevelStart(Parameter_Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override void BoardRest(Parameter_Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override bool CanSpawnTile(Parameter_Scripted_Spawner _spawner, Int2 _position, BoardState _boardState) => _spawner.HasAvailableSpawn(_boardState);

    protected override Tile SpawnTile(Parameter_Scripted_Spawner _spawner, Int2 _position, BoardState _boardState)
    {
        if (_spawner.GetNextSpawn(_boardState) is not { factory: { } factory } entry)
            throw new InvalidOperationException("Tile factory is null, must check spawner has available spawn for 'Parameter_Scripted_Spawner'");
        return factory.CreateTile(_position, _boardState, new Match3Level.LevelTile
        {
            Tile = factory,
            Parameters = string.Join('/', entry.properties ?? []),
            CreationSource = Match3Level.CreationSource.Spawner,
        });
    }
}
