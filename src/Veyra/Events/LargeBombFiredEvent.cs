namespace Veyra.Events;

/// <summary>A large bomb has gone off.</summary>
public struct LargeBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
