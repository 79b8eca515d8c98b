namespace Veyra.Events;

/// <summary>Play begins on a level, or goes on after a continue.</summary>
public struct LevelStartedEvent;
