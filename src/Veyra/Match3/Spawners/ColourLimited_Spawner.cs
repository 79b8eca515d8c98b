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
    public TileColour GetNextSpawnColour(BoardState _boardState)
    {
        if (totalSpawned >= spawnCount) throw new InvalidOperationException("This spawner has no more tiles to spawn");
        totalSpawned++;
        return availableColours[_boardState.Random.Index(availableColours.Length)];
    }

    /// <inheritdoc/>
    public override void ConvertColours(IReadOnlyDictionary<TileColour, TileColour> _colours) =>
        // A new list: copies of a spawner share theirs, and so does the level from which this one was varied.
        availableColours = Array.ConvertAll(availableColours, colour => _colours.GetValueOrDefault(colour, colour));

    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteInt32(spawnCount);
        _stream.WriteByteSafe(availableColours.Length);
        foreach (var colour in availableColours) _stream.WriteByteSafe((int)colour);
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.DeserializeBinary(_stream, _serializeData);
        spawnCount = _stream.ReadInt32();
        availableColours = Match3Level.ReadRecords(_stream, _stream.ReadByte(), 1, "colours", () => _stream.ReadColour());
    }
}
