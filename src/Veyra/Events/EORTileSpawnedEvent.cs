namespace Veyra.Events;

/// <summary>The end-of-round bonus has placed one more bomb.</summary>
public struct EORTileSpawnedEvent;
