using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Brings a level a limited number of gems in colours that it chooses.</summary>
public class ColourLimited_SpawnerArchetype : SpawnerArchetype<ColourLimited_Spawner>
{
    /// <summary>One for each colour. The bonus at the end of a round may ask for any of them.</summary>
    [Authored] internal StandardColour_TileFactory?[] tileFactories = [];

    /// <summary>Lists the factory of each colour as often as the spawner can be relied on to choose it.</summary>
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level _level, Spawner _spawner, out ContributionType _contribution)
    {
        if (_spawner is not ColourLimited_Spawner spawner) throw new ArgumentException($"Invalid spawner type! {_spawner}");
        _contribution = ContributionType.MoreThanNeeded;
        int colours = spawner.AvailableColours.Count;
        // Of one colour all gems; of several half their even share.
        int each = colours switch { 0 => 0, 1 => spawner.SpawnCount, _ => spawner.SpawnCount / colours / 2 };
        return [.. spawner.AvailableColours.SelectMany(colour => Enumerable.Repeat(new PossibleFactoryContainer(GetColourTileFactory(colour)), Math.Max(0, each)))];
    }

    public StandardColour_TileFactory GetColourTileFactory(TileColour _colour)
    {
        foreach (var factory in tileFactories)
            if (factory != null && factory.Colour == _colour) return factory;
        throw new InvalidOperationException($"No tile factory set for colour {_colour} on {Name}");
    }

    protected override void LevelStart(ColourLimited_Spawner _spawner, BoardState _boardState) { }

    protected override void BoardRest(ColourLimited_Spawner _spawner, BoardState _boardState) { }

    protected override bool CanSpawnTile(ColourLimited_Spawner _spawner, Int2 _position, BoardState _boardState) => _spawner.CanSpawn();

    protected override Tile SpawnTile(ColourLimited_Spawner _spawner, Int2 _position, BoardState _boardState)
    {
        var colour = _boardState.EORActive ? SelectRandomColour(_boardState) : _spawner.GetNextSpawnColour(_boardState);
        return GetColourTileFactory(colour).CreateTile(_position, _boardState, default);
    }
}
