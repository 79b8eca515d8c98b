namespace Engine;

/// <summary>Lets templates and settings files fill a private field, or a property.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute;
