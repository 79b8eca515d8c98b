namespace Veyra.Events;

/// <summary>Two rainbow bombs have combined.</summary>
public struct DoubleRainbowBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
