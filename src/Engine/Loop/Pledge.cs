namespace Engine;

/// <summary>
/// A result for those who await it. They resume through the main thread's queue, never inside the call that delivers it, and before the
/// frame's next step, even if they use <c>WhenAll</c>, <c>WhenAny</c> or <c>WaitAsync</c>. .NET's own asynchronous continuations would send
/// those through the thread pool, to resume in any later frame. Only the first outcome counts.
/// </summary>
public class Pledge<T>
{
    readonly TaskCompletionSource<T> waiters = new();
    Task<T>? ending;

    /// <summary>Once it has ended, awaiting it continues at once.</summary>
    public Task<T> Task => ending ?? waiters.Task;

    public void Keep(T result) => End(System.Threading.Tasks.Task.FromResult(result));

    public void Cancel(CancellationToken cause = default) =>
        End(System.Threading.Tasks.Task.FromCanceled<T>(cause.IsCancellationRequested ? cause : new(canceled: true)));

    void End(Task<T> outcome)
    {
        if (Interlocked.CompareExchange(ref ending, outcome, null) is null) MainThread.Post(() => waiters.SetFromTask(outcome));
    }
}

/// <summary>A pledge without a result.</summary>
public sealed class Pledge : Pledge<bool>
{
    public void Keep() => Keep(true);
}
