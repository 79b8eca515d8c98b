namespace Veyra.Core;

/// <summary>The classes of which the field may hold an object.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReferenceAllowedTypesDrawerAttribute(params Type[] _allowedTypes) : Attribute
{
    public IReadOnlyList<Type> AllowedTypes { get; } = _allowedTypes;
}
