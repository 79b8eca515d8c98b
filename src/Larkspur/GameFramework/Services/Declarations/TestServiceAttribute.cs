namespace Larkspur.GameFramework;

/// <summary>Starts the service only where test services are asked for.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TestServiceAttribute : Attribute;
