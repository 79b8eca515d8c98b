namespace Veyra.Events;

/// <summary>The explosion of a rainbow bomb is shown.</summary>
public struct RainbowBombExplodedEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
