namespace Engine;

/// <summary>Marks component classes that stand on a rectangle of the interface, so that templates make one for their object.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class NeedsRectAttribute : Attribute;
