using System.Collections.Concurrent;

namespace Engine;

/// <summary>Work on other threads, and work that nobody awaits.</summary>
public static class Background
{
    /// <summary>Tests set this, so that background work is done at once, inside the call.</summary>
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
    /// Begins on another thread what will be wanted later. Where work is done at once, a head start gains nothing, and what nobody
    /// comes to want would be done in vain: there it waits until it is asked for.
    /// </summary>
    public static Lazy<T> Prepare<T>(Func<T> work)
    {
        var result = new Lazy<T>(work);
        if (!RunsInline) HeadStarts.Add(() => _ = result.Value);
        return result;
    }

    /// <summary>Lets work go on without being awaited. Its failure goes to the log; being cancelled is no failure.</summary>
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
/// Work that nobody waits for yet. It has a few threads of its own: hundreds of drawings are read at the start, and a call to the server
/// must not queue behind them. The latest comes first, as what has just been loaded is likely to be shown next.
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

    /// <summary>While the program starts, they would only keep the collector busy with what isn't needed yet.</summary>
    public static void Pause() => mayWork.Reset();

    public static void Resume() => mayWork.Set();

    static void Work()
    {
        while (true)
        {
            mayWork.Wait();
            try { waiting.Take()(); }
            catch (Exception) { }       // whoever asks for the result hears of it
        }
    }
}
