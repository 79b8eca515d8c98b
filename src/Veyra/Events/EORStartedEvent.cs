namespace Veyra.Events;

/// <summary>The level is won and the end-of-round phase begins.</summary>
public struct EORStartedEvent;
