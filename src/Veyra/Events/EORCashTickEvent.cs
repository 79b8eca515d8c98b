namespace Veyra.Events;

/// <summary>A counter has counted up one step.</summary>
public struct EORCashTickEvent;
