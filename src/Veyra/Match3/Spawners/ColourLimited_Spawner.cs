using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Makes a given number of gems in colours of its own, and then dries up.</summary>
public class ColourLimited_Spawner : Spawner
{
    /// <summary>How many gems it makes in all.</summary>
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

    /// <summary>The colour of one more gem: one draw from the board's main stream.</summary>
    public TileColour GetNextSpawnColour(BoardState boardState)
    {
        if (totalSpawned >= spawnCount) throw new InvalidOperationException("This spawner has no more tiles to spawn");
        totalSpawned++;
        return availableColours[boardState.Random.Index(availableColours.Length)];
    }

    /// <inheritdoc/>
    public override void ConvertColours(IReadOnlyDictionary<TileColour, TileColour> colours) =>
        // A new list: copies of a spawner share theirs, and so does the level from which this one was varied.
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

/// <summary>Brings a level a limited number of gems in colours that it chooses.</summary>
public class ColourLimited_SpawnerArchetype : SpawnerArchetype<ColourLimited_Spawner>
{
    /// <summary>One for each colour. The bonus at the end of a round may ask for any of them.</summary>
    [Authored] internal StandardColour_TileFactory?[] tileFactories = [];

    /// <summary>Lists the factory of each colour as often as the spawner can be relied on to choose it.</summary>
    public override IReadOnlyList<PossibleFactoryContainer>? GetPossibleFactories(Match3Level level, Spawner asked,
        out ContributionType contribution)
    {
        if (asked is not ColourLimited_Spawner spawner) throw new ArgumentException($"Invalid spawner type! {asked}");
        contribution = ContributionType.MoreThanNeeded;
        int colours = spawner.AvailableColours.Count;
        // Of one colour all gems; of several half their even share.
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
