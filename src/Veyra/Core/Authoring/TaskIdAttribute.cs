namespace Veyra.Core;

/// <summary>The field names a task.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class TaskIdAttribute : Attribute;
