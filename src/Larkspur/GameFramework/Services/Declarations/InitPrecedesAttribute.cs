namespace Larkspur.GameFramework;

/// <summary>Makes each of these service classes wait for this one.</summary>
public sealed class InitPrecedesAttribute(params Type[] types) : ServiceTypesAttribute(types);
