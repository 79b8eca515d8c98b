using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// Writes an object's authored members as compact JSON, in declared order, and reads them back. Enumerations are numbers;
/// references to scene objects and assets are left out, and no class is ever named in the text.
/// </summary>
public static class FieldJson
{
    static readonly JsonSerializerSettings settings = new()
    {
        ContractResolver = new AuthoredContract(),
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        DateParseHandling = DateParseHandling.None,
    };

    public static string Write(object value) => JsonConvert.SerializeObject(value, Formatting.None, settings);

    public static T? Read<T>(string json) => JsonConvert.DeserializeObject<T>(json, settings);

    /// <summary>Overwrites the members that the text holds and leaves the others alone.</summary>
    public static void Fill(object target, string json) => JsonConvert.PopulateObject(json, target, settings);
}
