namespace Engine;

/// <summary>Brings what was awaited on the main thread back to it.</summary>
sealed class MainThreadContext : SynchronizationContext
{
    public override void Post(SendOrPostCallback callback, object? state) => MainThread.Post(callback, state);

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (MainThread.IsCurrent) { callback(state); return; }
        using var done = new ManualResetEventSlim();
        MainThread.Post(_ => { try { callback(state); } finally { done.Set(); } }, null);
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;
}
