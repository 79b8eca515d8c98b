namespace Veyra.Match3;

partial class ComparableGoal<T>
{
    /// <summary>The fewest bytes that a target takes: its count and one for its kind.</summary>
    const int TargetSize = 3;

    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteByteSafe(Targets.Count);
        foreach (var target in Targets)
        {
            _stream.WriteUShortSafe(RequiredCount(target));
            WriteKind(_stream, _serializeData, target);
        }
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.DeserializeBinary(_stream, _serializeData);
        ModifiableTargets.Clear();
        ModifiableTargets.AddRange(Match3Level.ReadRecords(_stream, _stream.ReadByte(), TargetSize, "targets",
            () => ReadTarget(_stream, _serializeData, _stream.ReadUShort())));
    }

    private protected abstract void WriteKind(MemoryStream stream, Match3Level.BinarySerializeData tables, T target);

    private protected abstract T ReadTarget(MemoryStream stream, Match3Level.BinarySerializeData tables, int requiredCount);

    private protected static void WriteArchetype(MemoryStream stream, Match3Level.BinarySerializeData tables, BaseArchetype? archetype)
    {
        stream.WriteBool(archetype != null);
        if (archetype != null) tables.WriteReference(stream, archetype);
    }

    private protected static Archetype? ReadArchetype<Archetype>(MemoryStream stream, Match3Level.BinarySerializeData tables) where Archetype : BaseArchetype =>
        stream.ReadBool() ? tables.ReadAssetReference<Archetype>(stream) : null;
}
