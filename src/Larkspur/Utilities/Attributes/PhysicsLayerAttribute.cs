namespace Larkspur.Utilities;

/// <summary>The number names a layer.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PhysicsLayerAttribute : Attribute;
