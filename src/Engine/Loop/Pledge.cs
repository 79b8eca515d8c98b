namespace Engine;

/// <summary>
/// A result that is handed to whoever asked for it. They go on through the main thread's queue, never inside the call that gives it,
/// and before the frame's next step: also where they wait with <c>WhenAll</c>, <c>WhenAny</c> or <c>WaitAsync</c>. The platform's own
/// way to put off waiters takes those through the thread pool, to arrive in any frame. The first ending counts.
/// </summary>
public class Pledge<T>
{
    readonly TaskCompletionSource<T> waiters = new();
    Task<T>? ending;

    /// <summary>Who asks after the end goes straight on.</summary>
    public Task<T> Task => ending ?? waiters.Task;

    public void Keep(T result) => End(System.Threading.Tasks.Task.FromResult(result));

    public void Cancel(CancellationToken cause = default) =>
        End(System.Threading.Tasks.Task.FromCanceled<T>(cause.IsCancellationRequested ? cause : new(canceled: true)));

    void End(Task<T> outcome)
    {
        if (Interlocked.CompareExchange(ref ending, outcome, null) is null) MainThread.Post(() => waiters.SetFromTask(outcome));
    }
}

/// <summary>The pledge that something will be over.</summary>
public sealed class Pledge : Pledge<bool>
{
    public void Keep() => Keep(true);
}
