using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Veyra.Utilities;

/// <summary>Writes a value as an object with a member for each of its parts.</summary>
public abstract class PartsJsonConverter<T>(params string[] names) : JsonConverter<T> where T : struct
{
    public override T ReadJson(JsonReader reader, Type objectType, T existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        var json = JObject.Load(reader);
        return Create(Array.ConvertAll(names, name => json[name]
            ?? throw new JsonSerializationException($"A {typeof(T).Name} needs \"{name}\": {json.ToString(Formatting.None)}")));
    }

    public override void WriteJson(JsonWriter writer, T value, JsonSerializer serializer)
    {
        var json = new JObject();
        JValue[] parts = PartsOf(value);
        for (int i = 0; i < names.Length; i++) json[names[i]] = parts[i];
        json.WriteTo(writer);
    }

    protected abstract T Create(JToken[] parts);

    protected abstract JValue[] PartsOf(T value);
}

/// <summary>Writes colours as {"r", "g", "b", "a"}.</summary>
public sealed class ColourJsonConverter() : PartsJsonConverter<Color>("r", "g", "b", "a")
{
    protected override Color Create(JToken[] parts) => new((float)parts[0], (float)parts[1], (float)parts[2], (float)parts[3]);

    protected override JValue[] PartsOf(Color value) => [new(value.r), new(value.g), new(value.b), new(value.a)];
}

/// <summary>Lets the JSON library write the engine's vectors, positions and colours as plain objects.</summary>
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

/// <summary>Writes positions on a board as {"x", "y"}.</summary>
public sealed class Int2JsonConverter() : PartsJsonConverter<Int2>("x", "y")
{
    protected override Int2 Create(JToken[] parts) => new((int)parts[0], (int)parts[1]);

    protected override JValue[] PartsOf(Int2 value) => [new(value.X), new(value.Y)];
}

/// <summary>Writes positions on a board, including their layer, as {"x", "y", "z"}.</summary>
public sealed class Int3JsonConverter() : PartsJsonConverter<Int3>("x", "y", "z")
{
    protected override Int3 Create(JToken[] parts) => new((int)parts[0], (int)parts[1], (int)parts[2]);

    protected override JValue[] PartsOf(Int3 value) => [new(value.X), new(value.Y), new(value.Z)];
}

/// <summary>Writes two-dimensional vectors as {"x", "y"}.</summary>
public sealed class Vector2JsonConverter() : PartsJsonConverter<Vector2>("x", "y")
{
    protected override Vector2 Create(JToken[] parts) => new((float)parts[0], (float)parts[1]);

    protected override JValue[] PartsOf(Vector2 value) => [new(value.X), new(value.Y)];
}

/// <summary>Writes three-dimensional vectors as {"x", "y", "z"}.</summary>
public sealed class Vector3JsonConverter() : PartsJsonConverter<Vector3>("x", "y", "z")
{
    protected override Vector3 Create(JToken[] parts) => new((float)parts[0], (float)parts[1], (float)parts[2]);

    protected override JValue[] PartsOf(Vector3 value) => [new(value.X), new(value.Y), new(value.Z)];
}

/// <summary>Writes four-dimensional vectors as {"x", "y", "z", "w"}.</summary>
public sealed class Vector4JsonConverter() : PartsJsonConverter<Vector4>("x", "y", "z", "w")
{
    protected override Vector4 Create(JToken[] parts) => new((float)parts[0], (float)parts[1], (float)parts[2], (float)parts[3]);

    protected override JValue[] PartsOf(Vector4 value) => [new(value.X), new(value.Y), new(value.Z), new(value.W)];
}
