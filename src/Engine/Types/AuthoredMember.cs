using System.Reflection;

namespace Engine;

/// <summary>A field or property that templates and settings files fill.</summary>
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

    /// <summary>True for references that were declared without a question mark: something must stand in them.</summary>
    public bool IsRequired => isRequired.Value;

    /// <summary>
    /// True for plain properties of the game's components. They mostly hold what the component works with just now: copies
    /// refer to the same objects, and nothing need stand in them.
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
