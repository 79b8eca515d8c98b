using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Veyra.Utilities;

/// <summary>Writes a value as an object with a member for each of its parts.</summary>
public abstract class PartsJsonConverter<T>(params string[] names) : JsonConverter<T> where T : struct
{
    public override T ReadJson(JsonReader reader, Type objectType, T existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        var json = JObject.Load(reader);
        return Create(Array.ConvertAll(names, name => json[name] ?? throw new JsonSerializationException($"A {typeof(T).Name} needs \"{name}\": {json.ToString(Formatting.None)}")));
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
