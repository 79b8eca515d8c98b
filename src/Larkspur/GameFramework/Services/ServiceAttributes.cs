namespace Larkspur.GameFramework;

/// <summary>
/// Starts the service only after a service of each of these types has finished its essentials, and then fills the fields of
/// these types.
/// </summary>
public sealed class DependsOnAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>Makes each of these service classes wait for this one.</summary>
public sealed class InitPrecedesAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>
/// Fills the fields of these types once every service has finished its essentials: in a service all its fields, in other
/// classes the static ones. No order of start-up follows from it.
/// </summary>
public sealed class InjectAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>Fills the fields of these types where there is such a service, and leaves them empty otherwise.</summary>
public sealed class InjectOptionalAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>Leaves a component service out of the game when the settings hold no template for it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OptionalAttribute : Attribute;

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

/// <summary>Starts the service only where test services are asked for.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TestServiceAttribute : Attribute;
