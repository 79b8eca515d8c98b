using System.Collections.Concurrent;

namespace Engine;

/// <summary>Work on other threads, and work that nobody awaits.</summary>
public static class Background
{
    /// <summary>Set by tests, so that background work runs synchronously.</summary>
    public static bool RunsInline { get; set; }

    /// <summary>Computes something on another thread; awaiting it on the main thread resumes there.</summary>
    public static Task<T> Run<T>(Func<T> work, CancellationToken cancel = default)
    {
        if (!RunsInline) return Task.Run(work, cancel);
        try { return Task.FromResult(work()); }
        catch (Exception error) { return Task.FromException<T>(error); }
    }

    public static Task Run(Action work, CancellationToken cancel = default) => Run(() => { work(); return true; }, cancel);

    /// <summary>
    /// Starts computing a result on another thread before it is needed. If background work runs synchronously, a head start gains nothing,
    /// so the result is computed on first use.
    /// </summary>
    public static Lazy<T> Prepare<T>(Func<T> work)
    {
        var result = new Lazy<T>(work);
        if (!RunsInline) HeadStarts.Add(() => _ = result.Value);
        return result;
    }

    /// <summary>Lets work continue without being awaited. Failures are logged; cancellation isn't a failure.</summary>
    public static void Forget(this Task work)
    {
        if (!work.IsCompletedSuccessfully) _ = Watch(work);
    }

    static async Task Watch(Task work)
    {
        try { await work; }
        catch (OperationCanceledException) { }
        catch (Exception error) { EngineLog.Exception(error); }
    }

    /// <inheritdoc cref="Forget(Task)"/>
    public static void Forget(this ValueTask work)
    {
        if (!work.IsCompletedSuccessfully) work.AsTask().Forget();
    }
}

/// <summary>
/// Work that nobody is waiting for yet. It has a few threads of its own, so that a call to the server doesn't queue behind the hundreds of
/// drawings read at the start. The latest job runs first, as what was just loaded is likely to be shown next.
/// </summary>
static class HeadStarts
{
    static readonly BlockingCollection<Action> waiting = new(new ConcurrentStack<Action>());

    static readonly ManualResetEventSlim mayWork = new(true);

    static HeadStarts()
    {
        for (int i = 0; i < Math.Clamp(Environment.ProcessorCount / 2, 1, 3); i++)
            new Thread(Work) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "Head start" }.Start();
    }

    public static void Add(Action work) => waiting.Add(work);

    /// <summary>During the start they would only keep the garbage collector busy with what isn't needed yet.</summary>
    public static void Pause() => mayWork.Reset();

    public static void Resume() => mayWork.Set();

    static void Work()
    {
        while (true)
        {
            mayWork.Wait();
            try { waiting.Take()(); }
            catch (Exception) { }       // thrown again to whoever asks for the result
        }
    }
}
