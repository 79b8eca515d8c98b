using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Brings a level the tiles that its spawners list.</summary>
public class Scripted_SpawnerArchetype : SpawnerArchetype<Scripted_Spawner>
{
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner, out ContributionType _contribution)
    {
        if (_spawner is not Scripted_Spawner spawner) throw new ArgumentException($"Invalid spawner type, found {_spawner} expected {typeof(Scripted_Spawner)}");
        _contribution = ContributionType.MoreThanNeeded;
        return [.. spawner.SpawnList.Where(factory => factory != null).Select(factory => new PossibleFactoryContainer(factory!))];
    }

    protected override void LevelStart(Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override void BoardRest(Scripted_Spawner _spawner, BoardState _boardState) { }

    protected override bool CanSpawnTile(Scripted_Spawner _spawner, Int2 _position, BoardState _boardState) => _spawner.HasAvailableSpawn(_boardState);

    protected override Tile SpawnTile(Scripted_Spawner _spawner, Int2 _position, BoardState _boardState)
    {
        var factory = _spawner.GetNextSpawn(_boardState)
            ?? throw new InvalidOperationException("Tile factory is null, must check spawner has available spawn for 'Scripted_Spawner'");
        return factory.CreateTile(_position, _boardState, new Match3Level.LevelTile { CreationSource = Match3Level.CreationSource.Spawner });
    }
}
