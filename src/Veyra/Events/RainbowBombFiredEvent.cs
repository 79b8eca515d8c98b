namespace Veyra.Events;

/// <summary>A rainbow bomb goes off, alone or combined.</summary>
public struct RainbowBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
