namespace Larkspur.GameFramework;

/// <summary>
/// Fills the fields of these types once every service has finished its essentials: in a service all its fields, in other
/// classes the static ones. No order of start-up follows from it.
/// </summary>
public sealed class InjectAttribute(params Type[] types) : ServiceTypesAttribute(types);
