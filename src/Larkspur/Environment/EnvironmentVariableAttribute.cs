namespace Larkspur.Environment;

/// <summary>The text field names a variable of the build's environment.</summary>
[AttributeUsage(AttributeTargets.Field, Inherited = false)]
public sealed class EnvironmentVariableAttribute : Attribute;
