namespace Veyra.Events;

/// <summary>A tile is carried one place on by a conveyor belt.</summary>
public struct TileShiftPositionEvent;
