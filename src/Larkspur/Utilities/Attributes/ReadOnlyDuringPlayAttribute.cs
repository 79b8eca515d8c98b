namespace Larkspur.Utilities;

/// <summary>Authors don't change the field while the game runs.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyDuringPlayAttribute : Attribute;
