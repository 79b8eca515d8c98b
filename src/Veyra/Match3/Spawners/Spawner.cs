namespace Veyra.Match3;

/// <summary>One spawner of a level: its kind, the squares that it feeds, and its rank among the others.</summary>
public class Spawner : ISpawner
{
    [Authored] internal BaseSpawnerArchetype? spawnerArchetype;
    [Authored] BoardRegion entryRegions;

    /// <summary>In drawn levels, the marks of the squares that it feeds; empty for the highest square of each column.</summary>
    [Authored] internal string feeds = "";

    public virtual ISpawnerArchetype SpawnerArchetype
    {
        get => spawnerArchetype.OrNull() ?? throw new InvalidOperationException($"Spawner archetype has not been set on spawner ({this})");
        set => spawnerArchetype = (BaseSpawnerArchetype)value;
    }

    public virtual int Priority { get; set; }

    public virtual BoardRegion EntryRegions { get => entryRegions; set => entryRegions = value; }

    /// <summary>Moves the whole region. The board controller sets it from the level's bounds.</summary>
    public virtual Int2 EntryRegionOffset { get => entryRegions.Offset; set => entryRegions.Offset = value; }

    /// <summary>A fingerprint of what a level sets: the class, the squares and the rank.</summary>
    public virtual int SettingsHash
    {
        get
        {
            int hash = TextHash.Of(GetType().Name);
            foreach (var point in entryRegions.Points ?? []) hash = hash * 31 + point.GetHashCode();
            return hash * 31 + Priority;
        }
    }

    public virtual Spawner Clone() => (Spawner)MemberwiseClone();

    ISpawner ISpawner.Clone() => Clone();

    /// <summary>Follows a level whose colours were dealt anew. Kinds that name colours exchange them.</summary>
    public virtual void ConvertColours(IReadOnlyDictionary<TileColour, TileColour> colours) { }

    /// <summary>What is wrong with its settings, or null.</summary>
    public virtual string? ValidateSpawner() => null;

    public override string ToString() => $"{GetType().Name} {entryRegions}";

    /// <summary>Reads a spawner of whatever class the data names.</summary>
    public static Spawner GenerateFromBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        var spawner = BinaryKinds.Create<Spawner>(serializeData.ReadStringCache(stream), "spawner");
        spawner.DeserializeBinary(stream, serializeData);
        return spawner;
    }

    /// <summary>Writes what all spawners have. Kinds add theirs after it.</summary>
    public virtual void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        serializeData.WriteStringCache(stream, GetType().FullName!);
        stream.WriteBool(spawnerArchetype != null);
        if (spawnerArchetype != null) serializeData.WriteReference(stream, spawnerArchetype);
        stream.WriteInt32(entryRegions.Offset.X);
        stream.WriteInt32(entryRegions.Offset.Y);
        stream.WriteInt32(Priority);
        stream.WriteBool(entryRegions.Points is not null);
        if (entryRegions.Points is not { } points) return;
        stream.WriteByteSafe(points.Length);
        foreach (var point in points)
        {
            stream.WriteInt32(point.X);
            stream.WriteInt32(point.Y);
        }
    }

    /// <summary>Reads what all spawners have. Kinds read theirs after it.</summary>
    public virtual void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        if (stream.ReadBool()) spawnerArchetype = serializeData.ReadAssetReference<BaseSpawnerArchetype>(stream);
        var offset = new Int2(stream.ReadInt32(), stream.ReadInt32());
        Priority = stream.ReadInt32();
        var points = stream.ReadBool()
            ? Match3Level.ReadRecords(stream, stream.ReadByte(), 8, "points", () => new Int2(stream.ReadInt32(), stream.ReadInt32()))
            : null;
        entryRegions = new BoardRegion(points, offset);
    }
}

/// <summary>One spawner as the board sees it: where it feeds the board, and its counters.</summary>
public interface ISpawner
{
    ISpawnerArchetype SpawnerArchetype { get; }

    /// <summary>Higher ones are asked first.</summary>
    int Priority { get; }

    /// <summary>The squares that it feeds.</summary>
    BoardRegion EntryRegions { get; }

    /// <summary>A spawner for a board of its own: advancing it leaves this one as it is.</summary>
    ISpawner Clone();
}
