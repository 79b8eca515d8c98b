namespace Veyra.Events;

/// <summary>A new tile appears, other than in the first fill of the board.</summary>
public struct TileSpawnedEvent;
