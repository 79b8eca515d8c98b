using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Creates a limited number of gems in its own colours, then stops.</summary>
public class ColourLimited_Spawner : Spawner
{
    /// <summary>How many gems it creates in total.</summary>
    [Authored] internal int spawnCount;

    [Authored] internal TileColour[] availableColours = [];

    int totalSpawned;

    public IReadOnlyList<TileColour> AvailableColours => availableColours;

    public int SpawnCount => spawnCount;

    public override int SettingsHash
    {
        get
        {
            int hash = base.SettingsHash * 31 + spawnCount;
            foreach (var colour in availableColours) hash = hash * 31 + (int)colour;
            return hash;
        }
    }

    public bool CanSpawn() => totalSpawned < spawnCount && availableColours.Length > 0;

    /// <summary>Chooses the next gem's colour, with one draw from the board's main random stream.</summary>
    public TileColour GetNextSpawnColour(BoardState boardState)
    {
        if (totalSpawned >= spawnCount) throw new InvalidOperationException("This spawner has no more tiles to spawn");
        totalSpawned++;
        return availableColours[boardState.Random.Index(availableColours.Length)];
    }

    /// <inheritdoc/>
    public override void ConvertColours(IReadOnlyDictionary<TileColour, TileColour> colours) =>
        // A new array, as the old one is shared with copies of this spawner and with the original level.
        availableColours = Array.ConvertAll(availableColours, colour => colours.GetValueOrDefault(colour, colour));

    public override void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.SerializeBinary(stream, serializeData);
        stream.WriteInt32(spawnCount);
        stream.WriteByteSafe(availableColours.Length);
        foreach (var colour in availableColours) stream.WriteByteSafe((int)colour);
    }

    public override void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.DeserializeBinary(stream, serializeData);
        spawnCount = stream.ReadInt32();
        availableColours = Match3Level.ReadRecords(stream, stream.ReadByte(), 1, "colours", () => stream.ReadColour());
    }
}

/// <summary>Spawns a limited number of gems in colours that the level chooses.</summary>
public class ColourLimited_SpawnerArchetype : SpawnerArchetype<ColourLimited_Spawner>
{
    /// <summary>One for each colour. The end-of-round bonus may need any of them.</summary>
    [Authored] internal StandardColour_TileFactory?[] tileFactories = [];

    /// <summary>Lists each colour's factory as many times as the spawner can be expected to choose it.</summary>
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner asked,
        out ContributionType contribution)
    {
        if (asked is not ColourLimited_Spawner spawner) throw new ArgumentException($"Invalid spawner type! {asked}");
        contribution = ContributionType.MoreThanNeeded;
        int colours = spawner.AvailableColours.Count;
        // All gems if there is one colour; otherwise half of an even share for each.
        int each = colours switch { 0 => 0, 1 => spawner.SpawnCount, _ => spawner.SpawnCount / colours / 2 };
        var kinds = spawner.AvailableColours.Select(colour => new PossibleFactoryContainer(GetColourTileFactory(colour)));
        return [.. kinds.SelectMany(kind => Enumerable.Repeat(kind, Math.Max(0, each)))];
    }

    public StandardColour_TileFactory GetColourTileFactory(TileColour colour)
    {
        foreach (var factory in tileFactories)
            if (factory != null && factory.Colour == colour) return factory;
        throw new InvalidOperationException($"No tile factory set for colour {colour} on {Name}");
    }

    protected override void LevelStart(ColourLimited_Spawner spawner, BoardState boardState) { }

    protected override void BoardRest(ColourLimited_Spawner spawner, BoardState boardState) { }

    protected override bool CanSpawnTile(ColourLimited_Spawner spawner, Int2 position, BoardState boardState) => spawner.CanSpawn();

    protected override Tile SpawnTile(ColourLimited_Spawner spawner, Int2 position, BoardState boardState)
    {
        var colour = boardState.EORActive ? SelectRandomColour(boardState) : spawner.GetNextSpawnColour(boardState);
        return GetColourTileFactory(colour).CreateTile(position, boardState, default);
    }
}
