using Engine;

namespace Larkspur.SaveData;

/// <summary>Writes the authored members of a profile.</summary>
public sealed class EngineJsonProfileSerialiser : JsonProfileSerialiser
{
    protected override string GetProfileJSON(DataProfile _toSerialise) => FieldJson.Write(_toSerialise);

    protected override bool DeserialiseFromJSON(string _data, DataProfile _toFill)
    {
        FieldJson.Fill(_toFill, _data);
        return true;
    }

    public override string ToString() => nameof(EngineJsonProfileSerialiser);
}
