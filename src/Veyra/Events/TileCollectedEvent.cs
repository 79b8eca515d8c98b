namespace Veyra.Events;

/// <summary>A collectable tile has been collected.</summary>
public struct TileCollectedEvent;
