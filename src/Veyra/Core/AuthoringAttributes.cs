namespace Veyra.Core;

/// <summary>The field contains the id of an environment.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnvironmentIdAttribute : Attribute;

/// <summary>The classes whose objects the field may hold.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReferenceAllowedTypesDrawerAttribute(params Type[] allowedTypes) : Attribute
{
    public IReadOnlyList<Type> AllowedTypes { get; } = allowedTypes;
}

/// <summary>The field contains the id of a task.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class TaskIdAttribute : Attribute;

/// <summary>The field contains the name of a class that derives from the given one.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class TypeFieldDrawerAttribute(Type searchType) : Attribute
{
    public Type SearchType { get; } = searchType;
}
