using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Veyra.Core;

/// <summary>
/// Writes objects with the name of their class, and reads them back as that class. Only classes of the game that are compatible
/// with the expected one are ever instantiated.
/// </summary>
public sealed class ReferenceJSONConverter : JsonConverter
{
    const string ClassName = "ClassName";

    /// <summary>Set while the converter works, so that the object itself is read and written as usual.</summary>
    bool skipOverMe;

    public override bool CanRead => !skipOverMe;

    public override bool CanWrite => !skipOverMe;

    public override bool CanConvert(Type objectType) => true;

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value is null)
        {
            writer.WriteNull();
            return;
        }
        var json = Plainly(() => JObject.FromObject(value, JsonSerializer.Create()));
        if (value.GetType().BaseType is { } above && above != typeof(object)) json[ClassName] = value.GetType().FullName;
        json.WriteTo(writer);
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        reader.DateParseHandling = DateParseHandling.None;      // keeps times as strings
        var json = JObject.Load(reader);
        var type = (string?)json[ClassName] is { Length: > 0 } name
            && TypeCatalogue.TryFind(name, objectType) is { IsAbstract: false } named
            ? named
            : objectType;
        return Plainly(() => json.ToObject(type, JsonSerializer.Create()));
    }

    T Plainly<T>(Func<T> convert)
    {
        skipOverMe = true;
        try { return convert(); }
        finally { skipOverMe = false; }
    }
}
