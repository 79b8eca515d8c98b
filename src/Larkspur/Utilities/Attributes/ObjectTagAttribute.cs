namespace Larkspur.Utilities;

/// <summary>The text field names a tag of scene objects.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ObjectTagAttribute : Attribute;
