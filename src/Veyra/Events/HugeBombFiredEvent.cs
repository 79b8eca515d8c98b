namespace Veyra.Events;

/// <summary>The combined explosion of two large bombs has gone off.</summary>
public struct HugeBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
