namespace Veyra.Core;

/// <summary>The text field names an environment.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnvironmentIdAttribute : Attribute;

/// <summary>The classes of which the field may hold an object.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReferenceAllowedTypesDrawerAttribute(params Type[] allowedTypes) : Attribute
{
    public IReadOnlyList<Type> AllowedTypes { get; } = allowedTypes;
}

/// <summary>The field names a task.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class TaskIdAttribute : Attribute;

/// <summary>The text field names a class that derives from another.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class TypeFieldDrawerAttribute(Type searchType) : Attribute
{
    public Type SearchType { get; } = searchType;
}
