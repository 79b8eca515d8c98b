using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Engine;

/// <summary>Shows the JSON library a class as content sees it.</summary>
sealed class AuthoredContract : DefaultContractResolver
{
    protected override IList<JsonProperty> CreateProperties(Type type, MemberSerialization memberSerialization) =>
    [
        .. AuthoredMembers.Of(type).All.Where(member => IsValue(member.Type) && member.Member.DeclaringType!.Assembly != typeof(EngineObject).Assembly).Select(member => new JsonProperty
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
