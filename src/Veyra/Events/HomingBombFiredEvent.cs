namespace Veyra.Events;

/// <summary>A homing bomb takes off.</summary>
public struct HomingBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
