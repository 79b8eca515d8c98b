namespace Veyra.Match3;

partial class Spawner
{
    /// <summary>Reads a spawner of whatever class the data names.</summary>
    public static Spawner GenerateFromBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        var spawner = BinaryKinds.Create<Spawner>(_serializeData.ReadStringCache(_stream), "spawner");
        spawner.DeserializeBinary(_stream, _serializeData);
        return spawner;
    }

    /// <summary>Writes what all spawners have. Kinds add theirs after it.</summary>
    public virtual void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        _serializeData.WriteStringCache(_stream, GetType().FullName!);
        _stream.WriteBool(spawnerArchetype != null);
        if (spawnerArchetype != null) _serializeData.WriteReference(_stream, spawnerArchetype);
        _stream.WriteInt32(entryRegions.Offset.X);
        _stream.WriteInt32(entryRegions.Offset.Y);
        _stream.WriteInt32(Priority);
        _stream.WriteBool(entryRegions.Points is not null);
        if (entryRegions.Points is not { } points) return;
        _stream.WriteByteSafe(points.Length);
        foreach (var point in points)
        {
            _stream.WriteInt32(point.X);
            _stream.WriteInt32(point.Y);
        }
    }

    /// <summary>Reads what all spawners have. Kinds read theirs after it.</summary>
    public virtual void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        if (_stream.ReadBool()) spawnerArchetype = _serializeData.ReadAssetReference<BaseSpawnerArchetype>(_stream);
        var offset = new Int2(_stream.ReadInt32(), _stream.ReadInt32());
        Priority = _stream.ReadInt32();
        var points = _stream.ReadBool()
            ? Match3Level.ReadRecords(_stream, _stream.ReadByte(), 8, "points", () => new Int2(_stream.ReadInt32(), _stream.ReadInt32()))
            : null;
        entryRegions = new BoardRegion(points, offset);
    }
}
