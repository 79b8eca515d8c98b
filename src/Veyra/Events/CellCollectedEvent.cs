namespace Veyra.Events;

/// <summary>A cell's goal item has been collected.</summary>
public struct CellCollectedEvent;
