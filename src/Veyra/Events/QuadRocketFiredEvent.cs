namespace Veyra.Events;

/// <summary>Two rockets have combined.</summary>
public struct QuadRocketFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
