namespace Veyra.Events;

/// <summary>A tile goes from one end of a conveyor belt to the other.</summary>
public struct TileConveyorTeleportEvent;
