namespace Veyra.Events;

/// <summary>An assist tile has filled by one level.</summary>
public struct AssistTileIncrementEvent;
