namespace Veyra.LiveEvents;

/// <summary>Stands on a widget of a live event. Each kind has one look, which its template holds: there is nothing to load.</summary>
public sealed class ProgressionEventStyleApplier : Component
{
    public Task ApplyStyleAsync() => Task.CompletedTask;
}
