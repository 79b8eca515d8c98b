namespace Engine;

/// <summary>Keeps a public field or property out of templates and settings files, and out of copies.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotAuthoredAttribute : Attribute;
