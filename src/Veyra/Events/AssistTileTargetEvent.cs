namespace Veyra.Events;

/// <summary>An assist tile has picked its target.</summary>
public struct AssistTileTargetEvent;
