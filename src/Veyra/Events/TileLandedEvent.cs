namespace Veyra.Events;

/// <summary>A falling tile comes to rest.</summary>
public struct TileLandedEvent;
