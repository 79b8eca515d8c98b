namespace Veyra.Core;

/// <summary>The text field names an environment.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnvironmentIdAttribute : Attribute;
