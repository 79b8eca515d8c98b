namespace Larkspur.GameFramework;

/// <summary>
/// Starts the service only after a service of each of these types has finished its essentials, and then fills the fields of
/// these types.
/// </summary>
public sealed class DependsOnAttribute(params Type[] types) : ServiceTypesAttribute(types);
