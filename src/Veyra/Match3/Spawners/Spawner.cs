namespace Veyra.Match3;

/// <summary>A level's spawner: its archetype, the squares that it feeds, and its priority.</summary>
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

    /// <summary>A hash of what a level sets: class, squares and priority.</summary>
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

    /// <summary>Called when the level's colours are replaced. Spawners that name colours convert them.</summary>
    public virtual void ConvertColours(IReadOnlyDictionary<TileColour, TileColour> colours) { }

    /// <summary>Describes what is wrong with its settings; null if nothing is.</summary>
    public virtual string? ValidateSpawner() => null;

    public override string ToString() => $"{GetType().Name} {entryRegions}";

    /// <summary>Reads a spawner of whatever class the data names.</summary>
    public static Spawner GenerateFromBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        var spawner = BinaryKinds.Create<Spawner>(serializeData.ReadStringCache(stream), "spawner");
        spawner.DeserializeBinary(stream, serializeData);
        return spawner;
    }

    /// <summary>Writes what all spawners have in common. Subclasses append their own data.</summary>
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

    /// <summary>Reads what all spawners have in common. Subclasses then read their own data.</summary>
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

    /// <summary>Spawners with a higher priority are asked first.</summary>
    int Priority { get; }

    /// <summary>The squares that it feeds.</summary>
    BoardRegion EntryRegions { get; }

    /// <summary>An independent copy for another board.</summary>
    ISpawner Clone();
}
