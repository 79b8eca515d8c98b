namespace Veyra.Events;

/// <summary>A tile starts falling to its next square.</summary>
public struct TileFallEvent;
