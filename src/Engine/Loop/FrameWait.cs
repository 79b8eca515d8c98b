using System.Threading.Tasks.Sources;

namespace Engine;

/// <summary>
/// A pending wait. It resumes its caller directly from the frame step that ends it, and returns to a pool, so that waiting
/// every frame allocates nothing.
/// </summary>
sealed class FrameWait : IValueTaskSource
{
    static readonly Stack<FrameWait> pool = new();

    Func<bool>? condition;
    double until;
    bool isScaled, isTimed;
    int frames, startFrame;
    CancellationToken cancel;
    Exception? failure;
    Action<object?>? continuation;
    object? state;
    ValueTaskSourceStatus status;
    short version;

    public static ValueTask ForFrames(int frames, CancellationToken cancel)
    {
        var wait = Rent(cancel);
        wait.frames = frames;
        return wait.Enter(FrameWaits.Moment.AfterUpdate);
    }

    public static ValueTask ForEndOfFrame(CancellationToken cancel) => Rent(cancel).Enter(FrameWaits.Moment.EndOfFrame);

    public static ValueTask ForTime(double seconds, bool scaled, CancellationToken cancel)
    {
        var wait = Rent(cancel);
        wait.isTimed = true;
        wait.isScaled = scaled;
        wait.until = (scaled ? Clock.Time : Clock.UnscaledTime) + seconds;
        wait.frames = 1;
        return wait.Enter(FrameWaits.Moment.AfterUpdate);
    }

    public static ValueTask ForCondition(Func<bool> condition, CancellationToken cancel)
    {
        var wait = Rent(cancel);
        wait.condition = condition;
        return wait.Enter(FrameWaits.Moment.AfterUpdate);
    }

    static FrameWait Rent(CancellationToken cancel)
    {
        if (!MainThread.IsCurrent) throw new InvalidOperationException("Frames are waited for on the main thread only.");
        var wait = pool.Count > 0 ? pool.Pop() : new FrameWait();
        wait.cancel = cancel;
        wait.startFrame = Clock.Frame;
        return wait;
    }

    ValueTask Enter(FrameWaits.Moment moment)
    {
        FrameWaits.Add(this, moment);
        return new ValueTask(this, version);
    }

    public bool IsOver()
    {
        if (cancel.IsCancellationRequested) { failure = new OperationCanceledException(cancel); return true; }
        if (condition != null)
        {
            try { return condition(); }
            catch (Exception error) { failure = error; return true; }
        }
        if (Clock.Frame - startFrame < frames) return false;
        // Half a microsecond of tolerance for rounding errors in summed frame times.
        return !isTimed || (isScaled ? Clock.Time : Clock.UnscaledTime) >= until - 5e-7;
    }

    public void Finish()
    {
        status = failure switch
        {
            null => ValueTaskSourceStatus.Succeeded,
            OperationCanceledException => ValueTaskSourceStatus.Canceled,
            _ => ValueTaskSourceStatus.Faulted,
        };
        var resume = continuation;
        if (resume is null) return;             // not awaited yet: OnCompleted resumes at once
        continuation = null;
        try { resume(state); }
        catch (Exception error) { EngineLog.Exception(error); }
    }

    ValueTaskSourceStatus IValueTaskSource.GetStatus(short token)
    {
        Check(token);
        return status;
    }

    void IValueTaskSource.OnCompleted(Action<object?> continuation, object? state, short token, ValueTaskSourceOnCompletedFlags flags)
    {
        Check(token);
        if (status != ValueTaskSourceStatus.Pending) { continuation(state); return; }
        this.state = state;
        this.continuation = continuation;
    }

    void IValueTaskSource.GetResult(short token)
    {
        Check(token);
        var error = failure;
        Return();
        if (error != null) System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(error);
    }

    void Check(short token)
    {
        if (token != version) throw new InvalidOperationException("A wait is awaited once; use AsTask() to await it several times.");
    }

    void Return()
    {
        version++;
        status = ValueTaskSourceStatus.Pending;
        condition = null;
        failure = null;
        continuation = null;
        state = null;
        cancel = default;
        isTimed = isScaled = false;
        frames = 0;
        pool.Push(this);
    }
}

/// <summary>All pending waits for a frame, a time or a condition, in the order they began.</summary>
static class FrameWaits
{
    public enum Moment { AfterUpdate, EndOfFrame }

    static readonly List<FrameWait> afterUpdate = [], endOfFrame = [];

    public static void Add(FrameWait wait, Moment moment) => (moment == Moment.AfterUpdate ? afterUpdate : endOfFrame).Add(wait);

    /// <summary>Checks each wait once. Waits that begin meanwhile are first checked in the next frame.</summary>
    public static void Run(Moment moment)
    {
        var waits = moment == Moment.AfterUpdate ? afterUpdate : endOfFrame;
        int count = waits.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var wait = waits[i];
            if (wait.IsOver()) wait.Finish();
            else waits[kept++] = wait;
        }
        waits.RemoveRange(kept, count - kept);
    }

    public static void Reset()
    {
        afterUpdate.Clear();
        endOfFrame.Clear();
    }
}
