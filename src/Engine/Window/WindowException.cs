namespace Engine;

/// <summary>There is no desktop, or it can't show the game's window. The message says what stands in the way.</summary>
public sealed class WindowException(string message) : Exception(message);
