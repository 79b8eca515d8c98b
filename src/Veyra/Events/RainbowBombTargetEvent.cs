namespace Veyra.Events;

/// <summary>A rainbow bomb has reached one of its targets.</summary>
public struct RainbowBombTargetEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
