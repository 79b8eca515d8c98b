namespace Larkspur.GameFramework;

/// <summary>
/// Names services that a class works with. A class without a declaration of a kind has that of its nearest base class; lists
/// are never merged.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public abstract class ServiceTypesAttribute(Type[] types) : Attribute
{
    /// <summary>Classes or contracts, without duplicates.</summary>
    public IReadOnlyList<Type> Types { get; } = [.. types.Distinct()];
}
