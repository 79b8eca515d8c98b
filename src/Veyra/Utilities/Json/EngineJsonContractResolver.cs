using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Veyra.Utilities;

/// <summary>Lets the JSON library write the engine's vectors, places and colours as plain objects.</summary>
public sealed class EngineJsonContractResolver : DefaultContractResolver
{
    public static readonly EngineJsonContractResolver Instance = new();

    protected override JsonContract CreateContract(Type objectType)
    {
        var contract = base.CreateContract(objectType);
        if (ConverterOf(objectType) is { } converter) contract.Converter = converter;
        return contract;
    }

    static JsonConverter? ConverterOf(Type type)
    {
        if (type == typeof(Vector4)) return new Vector4JsonConverter();
        if (type == typeof(Vector3)) return new Vector3JsonConverter();
        if (type == typeof(Vector2)) return new Vector2JsonConverter();
        if (type == typeof(Int3)) return new Int3JsonConverter();
        if (type == typeof(Int2)) return new Int2JsonConverter();
        return type == typeof(Color) ? new ColourJsonConverter() : null;
    }
}
