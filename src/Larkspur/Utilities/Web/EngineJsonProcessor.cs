using Engine;

namespace Larkspur.Utilities;

/// <summary>The processor over the engine's own JSON of authored members.</summary>
public sealed class EngineJsonProcessor : IJSONProcessor
{
    public string SerialiseObject(object _obj) => FieldJson.Write(_obj);
    public T? DeserialiseObject<T>(string _json) => FieldJson.Read<T>(_json);
    public void PopulateObject(object _obj, string _json) => FieldJson.Fill(_obj, _json);
}
