namespace Veyra.Events;

/// <summary>A bomb is about to go off.</summary>
public struct BombPrependEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}
