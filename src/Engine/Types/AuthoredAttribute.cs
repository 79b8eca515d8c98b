namespace Engine;

/// <summary>
/// Lets templates and settings files fill a private field, or a property with code of its own. Public fields and plain
/// public properties need no mark, nor do the engine's own public properties.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute;
