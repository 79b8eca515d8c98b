namespace Veyra.Events;

/// <summary>A homing bomb has hit its target.</summary>
public struct HomingBombLandedEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
