namespace Veyra.Events;

/// <summary>A cloud function has failed.</summary>
public struct CloudscriptErrorEvent;
