namespace Veyra.Events;

/// <summary>A gravity-swap tile has gone off.</summary>
public struct GravitySwapEvent;
