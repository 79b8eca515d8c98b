namespace Veyra.Events;

/// <summary>A lock has been damaged and still holds.</summary>
public struct LockDamagedEvent;
