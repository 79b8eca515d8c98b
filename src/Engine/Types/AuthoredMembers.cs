using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// The members of a class that content can set, and that copies take over: public fields, plain public properties, the public properties of
/// the engine's own classes, and anything marked <see cref="AuthoredAttribute"/>; never anything marked <see cref="NotAuthoredAttribute"/>.
/// Base classes come first, and fields before properties.
/// </summary>
public sealed class AuthoredMembers
{
    const BindingFlags OwnMembers = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    static readonly ConcurrentDictionary<Type, AuthoredMembers> known = new();

    readonly Type type;
    readonly Dictionary<string, AuthoredMember> byName = new(StringComparer.Ordinal);
    readonly Dictionary<string, AuthoredMember> byNameInAnyCase = new(StringComparer.OrdinalIgnoreCase);

    AuthoredMembers(Type type)
    {
        this.type = type;
        var found = new List<AuthoredMember>();
        var classes = new Stack<Type>();
        for (var at = type; at != null && at != typeof(object); at = at.BaseType) classes.Push(at);
        foreach (var declaring in classes)
        {
            foreach (var field in declaring.GetFields(OwnMembers))
                if (IsAuthored(field)) found.Add(new(field));
            foreach (var property in declaring.GetProperties(OwnMembers))
                if (IsAuthored(property)) Add(found, new(property));
        }
        All = [.. found];
        foreach (var member in found)
        {
            byName[member.Name] = member;
            byNameInAnyCase.TryAdd(member.Name, member);
        }
    }

    public IReadOnlyList<AuthoredMember> All { get; }

    public static AuthoredMembers Of(Type type) => known.GetOrAdd(type, static t => new(t));

    /// <summary>Finds a member by its exact name, or else ignoring case, as content writes <c>sprite</c> for <c>Sprite</c>.</summary>
    public AuthoredMember? Find(string name) => byName.GetValueOrDefault(name) ?? byNameInAnyCase.GetValueOrDefault(name);

    /// <exception cref="ContentException">There is none: the message names the closest.</exception>
    public AuthoredMember Get(string name)
    {
        if (Find(name) is { } member) return member;
        var hidden = type.GetMember(name, MemberTypes.Field | MemberTypes.Property,
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.IgnoreCase);
        if (hidden.Length > 0)
            throw new ContentException(
                $"{type.Name}.{hidden[0].Name} is not open to content. Mark it [Authored] in the class if it should be.");
        throw new ContentException($"{type.Name} has no field called {name}.{NearestName.Suggest(name, All.Select(m => m.Name))}");
    }

    /// <summary>An override replaces the property that it overrides, so that each is set and copied only once.</summary>
    static void Add(List<AuthoredMember> found, AuthoredMember member)
    {
        int overridden = found.FindIndex(m => m.Name == member.Name && m.Member is PropertyInfo);
        if (overridden < 0) found.Add(member);
        else found[overridden] = member;
    }

    /// <summary>Delegates and running tasks belong to one object: content can't write them, and copies don't take them over.</summary>
    static bool IsCode(Type type) =>
        typeof(Delegate).IsAssignableFrom(type) || typeof(Task).IsAssignableFrom(type) || type == typeof(CancellationTokenSource);

    static bool IsAuthored(FieldInfo field)
    {
        if (field.IsInitOnly || IsCode(field.FieldType) || field.IsDefined(typeof(NotAuthoredAttribute))) return false;
        return field.IsPublic || field.IsDefined(typeof(AuthoredAttribute));
    }

    static bool IsAuthored(PropertyInfo property)
    {
        if (!property.CanRead || !property.CanWrite || property.GetIndexParameters().Length > 0 || IsCode(property.PropertyType))
            return false;
        // Attributes of an overridden property also apply to the override.
        if (Attribute.IsDefined(property, typeof(NotAuthoredAttribute), inherit: true)) return false;
        if (Attribute.IsDefined(property, typeof(AuthoredAttribute), inherit: true)) return true;
        if (!property.GetMethod!.IsPublic || !property.SetMethod!.IsPublic) return false;
        // A property with its own code is mostly running state, and may fail before its component has woken.
        return property.DeclaringType!.Assembly == typeof(AuthoredMembers).Assembly
            || property.DeclaringType.GetField($"<{property.Name}>k__BackingField", OwnMembers) != null;
    }
}

/// <summary>A field or property that templates and settings files can set.</summary>
public sealed class AuthoredMember
{
    readonly FieldInfo? asField;
    readonly PropertyInfo? asProperty;
    readonly Lazy<bool> isRequired;

    internal AuthoredMember(MemberInfo member)
    {
        asField = member as FieldInfo;
        asProperty = member as PropertyInfo;
        Type = asField?.FieldType ?? asProperty!.PropertyType;
        HoldsRunningState = asProperty != null && typeof(Component).IsAssignableFrom(asProperty.DeclaringType)
            && asProperty.DeclaringType!.Assembly != typeof(AuthoredMember).Assembly && !asProperty.IsDefined(typeof(AuthoredAttribute));
        isRequired = new(FindIsRequired);
    }

    public string Name => Member.Name;

    public Type Type { get; }

    public MemberInfo Member => (MemberInfo?)asField ?? asProperty!;

    /// <summary>True for references that aren't declared nullable: they must have a value.</summary>
    public bool IsRequired => isRequired.Value;

    /// <summary>
    /// True for plain properties of the game's components. They mostly hold what the component is currently working with: copies refer to
    /// the same objects, and no value is required.
    /// </summary>
    public bool HoldsRunningState { get; }

    public object? Get(object owner) => asField != null ? asField.GetValue(owner) : asProperty!.GetValue(owner);

    public void Set(object owner, object? value)
    {
        if (asField != null) asField.SetValue(owner, value);
        else asProperty!.SetValue(owner, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    bool FindIsRequired()
    {
        if (Type.IsValueType || HoldsRunningState) return false;
        var context = new NullabilityInfoContext();
        var found = asField != null ? context.Create(asField) : context.Create(asProperty!);
        return found.ReadState == NullabilityState.NotNull;
    }
}

/// <summary>
/// Lets templates and settings files set a private field, or a property with its own code. Public fields, plain public properties and the
/// engine's own public properties don't need it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute;

/// <summary>Keeps a public field or property out of templates and settings files, and out of copies.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotAuthoredAttribute : Attribute;

/// <summary>For records whose runtime form differs from their authored fields, such as a map that is stored as two lists.</summary>
public interface IAuthoredCallbacks
{
    /// <summary>Runs before the authored fields are read, for instance for a copy.</summary>
    void BeforeStoring();

    /// <summary>Runs after the authored fields have been set.</summary>
    void AfterLoading();
}
