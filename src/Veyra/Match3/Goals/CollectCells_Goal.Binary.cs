namespace Veyra.Match3;

partial class CollectCells_Goal
{
    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteByteSafe(targetCells.Count);
        foreach (var target in targetCells)
        {
            _stream.WriteUShortSafe(target.RequiredCount);
            _stream.WriteBool(target.CellArchetype != null);
            if (target.CellArchetype != null) _serializeData.WriteReference(_stream, target.CellArchetype);
        }
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.DeserializeBinary(_stream, _serializeData);
        targetCells = [.. Match3Level.ReadRecords(_stream, _stream.ReadByte(), 3, "targets", () =>
        {
            int requiredCount = _stream.ReadUShort();
            return new TargetCell(_stream.ReadBool() ? _serializeData.ReadAssetReference<BaseCellArchetype>(_stream) : null, requiredCount);
        })];
    }
}
