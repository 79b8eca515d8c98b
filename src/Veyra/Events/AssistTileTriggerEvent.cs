namespace Veyra.Events;

/// <summary>An assist tile starts to charge.</summary>
public struct AssistTileTriggerEvent;
