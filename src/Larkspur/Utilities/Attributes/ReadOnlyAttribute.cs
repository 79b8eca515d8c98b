namespace Larkspur.Utilities;

/// <summary>Authors see the field but don't change it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyAttribute : Attribute;
