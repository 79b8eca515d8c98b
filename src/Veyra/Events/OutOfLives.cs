namespace Veyra.Events;

/// <summary>The player wants to play and has no life left.</summary>
public struct OutOfLives;
