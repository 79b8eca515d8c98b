namespace Veyra.Core;

/// <summary>The text field names a class that derives from another.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class TypeFieldDrawerAttribute(Type _searchType) : Attribute
{
    public Type SearchType { get; } = _searchType;
}
