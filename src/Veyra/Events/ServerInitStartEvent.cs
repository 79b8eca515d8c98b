namespace Veyra.Events;

/// <summary>The connection to the back end begins to start.</summary>
public struct ServerInitStartEvent;
