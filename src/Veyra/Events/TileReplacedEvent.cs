namespace Veyra.Events;

/// <summary>A tile is replaced by a mixing pot.</summary>
public struct TileReplacedEvent;
