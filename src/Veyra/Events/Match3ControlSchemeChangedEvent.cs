namespace Veyra.Events;

/// <summary>The player has switched between swapping and tapping tiles.</summary>
public struct Match3ControlSchemeChangedEvent;
