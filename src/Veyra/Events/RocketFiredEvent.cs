namespace Veyra.Events;

/// <summary>A rocket goes off.</summary>
public struct RocketFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
