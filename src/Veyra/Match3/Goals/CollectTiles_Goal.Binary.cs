namespace Veyra.Match3;

partial class CollectTiles_Goal
{
    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteByteSafe(targetTiles.Count);
        foreach (var target in targetTiles)
        {
            _stream.WriteUShortSafe(target.RequiredCount);
            _stream.WriteBool(target.TileArchetype != null);
            if (target.TileArchetype != null) _serializeData.WriteReference(_stream, target.TileArchetype);
        }
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.DeserializeBinary(_stream, _serializeData);
        targetTiles = [.. Match3Level.ReadRecords(_stream, _stream.ReadByte(), 3, "targets", () =>
        {
            int requiredCount = _stream.ReadUShort();
            return new TargetTile(_stream.ReadBool() ? _serializeData.ReadAssetReference<BaseTileArchetype>(_stream) : null, requiredCount);
        })];
    }
}
