namespace Veyra.Events;

/// <summary>Bombs and their combinations going off.</summary>
public interface IBoosterEvent
{
    /// <summary>True when the bomb went off on a board without animations: a copy, or one that settles before play.</summary>
    bool EventInvokedByHint { get; }
}
