namespace Larkspur.Utilities;

/// <summary>The field may stay without a value; checks of content skip it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public class IgnoreValidationAttribute : Attribute;
