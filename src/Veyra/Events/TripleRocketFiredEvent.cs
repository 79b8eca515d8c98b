namespace Veyra.Events;

/// <summary>A large bomb is combined with a rocket.</summary>
public struct TripleRocketFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
