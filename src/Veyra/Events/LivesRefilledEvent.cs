namespace Veyra.Events;

/// <summary>The lives have been refilled for credits.</summary>
public struct LivesRefilledEvent;
