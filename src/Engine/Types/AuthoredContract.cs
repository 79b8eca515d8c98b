using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Engine;

/// <summary>Makes the JSON library see a class as content does.</summary>
sealed class AuthoredContract : DefaultContractResolver
{
    protected override IList<JsonProperty> CreateProperties(Type type, MemberSerialization memberSerialization) =>
    [
        .. AuthoredMembers.Of(type).All
        .Where(member => IsValue(member.Type) && member.Member.DeclaringType!.Assembly != typeof(EngineObject).Assembly)
        .Select(member => new JsonProperty
        {
            PropertyName = member.Name,
            UnderlyingName = member.Name,
            PropertyType = member.Type,
            DeclaringType = type,
            ValueProvider = new MemberValue(member),
            Readable = true,
            Writable = true,
        })
    ];

    static bool IsValue(Type type)
    {
        var element = type.IsArray ? type.GetElementType()! : type.IsGenericType ? type.GetGenericArguments()[^1] : type;
        return !typeof(EngineObject).IsAssignableFrom(element) && !typeof(Delegate).IsAssignableFrom(element);
    }

    sealed class MemberValue(AuthoredMember member) : IValueProvider
    {
        public object? GetValue(object target) => member.Get(target);
        public void SetValue(object target, object? value) => member.Set(target, value);
    }
}

/// <summary>
/// Writes an object's authored members as compact JSON, in declared order, and reads them back. Enums are numbers; references to scene
/// objects and assets are omitted, and the JSON never names a class.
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

    /// <summary>Overwrites the members that are in the JSON, and leaves the others alone.</summary>
    public static void Fill(object target, string json) => JsonConvert.PopulateObject(json, target, settings);
}
