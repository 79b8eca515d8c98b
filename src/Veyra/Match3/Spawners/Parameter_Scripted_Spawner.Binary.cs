using propertyConfig = Veyra.Match3.Parameter_Scripted_Spawner.TileFactoryWithProperties.propertyConfig;

namespace Veyra.Match3;

partial class Parameter_Scripted_Spawner
{
    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteBool(spawnMatchingOnSameTick);
        _stream.WriteBool(spawnInfinite);
        _stream.WriteByteSafe(Entries.Length);
        foreach (var entry in Entries)
        {
            _stream.WriteBool(entry.factory != null);
            if (entry.factory != null) _serializeData.WriteReference(_stream, entry.factory);
            string[] properties = entry.properties ?? [];
            _stream.WriteByteSafe(properties.Length);
            foreach (string property in properties) _serializeData.WriteStringCache(_stream, property);
        }
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.DeserializeBinary(_stream, _serializeData);
        spawnMatchingOnSameTick = _stream.ReadBool();
        spawnInfinite = _stream.ReadBool();
        factoryWithProperties = new()
        {
            propertyConfigurations = Match3Level.ReadRecords(_stream, _stream.ReadByte(), 2, "tiles to spawn", () => new propertyConfig
            {
                factory = _stream.ReadBool() ? _serializeData.ReadAssetReference<TileFactory>(_stream) : null,
                properties = Match3Level.ReadRecords(_stream, _stream.ReadByte(), 1, "placement values", () => _serializeData.ReadStringCache(_stream)),
            }),
        };
    }
}
