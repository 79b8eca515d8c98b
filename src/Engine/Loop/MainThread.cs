using System.Collections.Concurrent;

namespace Engine;

/// <summary>The thread that runs the frames. Async code that started on it resumes on it, between the steps of a frame.</summary>
public static class MainThread
{
    [ThreadStatic] static bool isCurrent;

    static readonly ConcurrentQueue<(SendOrPostCallback Callback, object? State)> waiting = new();

    /// <summary>True on the main thread only; false everywhere before the first frame or restart.</summary>
    public static bool IsCurrent => isCurrent;

    /// <summary>Runs an action on the main thread at the next opportunity between two steps of a frame.</summary>
    public static void Post(Action action) => waiting.Enqueue((static state => ((Action)state!)(), action));

    internal static void Post(SendOrPostCallback callback, object? state) => waiting.Enqueue((callback, state));

    /// <summary>Makes the calling thread the main thread.</summary>
    internal static void Enter()
    {
        if (SynchronizationContext.Current is not MainThreadContext)
            SynchronizationContext.SetSynchronizationContext(new MainThreadContext());
        isCurrent = true;
    }

    /// <summary>Runs everything that is queued for the main thread, including what that work adds.</summary>
    internal static void Resume()
    {
        while (waiting.TryDequeue(out var next))
        {
            try { next.Callback(next.State); }
            catch (Exception error) { EngineLog.Exception(error); }
        }
    }

    internal static void Reset() => waiting.Clear();
}

/// <summary>Returns async code that started on the main thread to it.</summary>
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
