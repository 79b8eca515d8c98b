namespace Engine;

/// <summary>One message of the log.</summary>
/// <param name="Stack">Where it came from; empty for information, warnings and faults of content, which name their place themselves.</param>
/// <param name="Context">The object that the message is about, if any.</param>
public sealed record LogLine(LogKind Kind, string Message, string Stack, object? Context);
