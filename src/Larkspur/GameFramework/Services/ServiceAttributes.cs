namespace Larkspur.GameFramework;

/// <summary>
/// Starts the service only after a service of each of these types has finished its essentials, and then injects them into its
/// fields.
/// </summary>
public sealed class DependsOnAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>Makes each of these service classes wait for this one.</summary>
public sealed class InitPrecedesAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>
/// Injects services of these types once every service has finished its essentials: into all fields of a service, but only into the
/// static fields of other classes. Doesn't affect the start-up order.
/// </summary>
public sealed class InjectAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>Injects services of these types if they exist, and otherwise leaves the fields empty.</summary>
public sealed class InjectOptionalAttribute(params Type[] types) : ServiceTypesAttribute(types);

/// <summary>Omits a component service if the settings have no template for it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OptionalAttribute : Attribute;

/// <summary>
/// Names services that a class uses. A class without an attribute of one kind inherits that of its nearest base class; lists are
/// never merged.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public abstract class ServiceTypesAttribute(Type[] types) : Attribute
{
    /// <summary>Classes or contracts, without duplicates.</summary>
    public IReadOnlyList<Type> Types { get; } = [.. types.Distinct()];
}

/// <summary>Starts the service only if test services are requested.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TestServiceAttribute : Attribute;
