namespace Larkspur.GameFramework;

/// <summary>Fills the fields of these types where there is such a service, and leaves them empty otherwise.</summary>
public sealed class InjectOptionalAttribute(params Type[] types) : ServiceTypesAttribute(types);
