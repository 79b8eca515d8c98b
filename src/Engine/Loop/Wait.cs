namespace Engine;

/// <summary>
/// Waits on the main thread, each checked once a frame after the updates. A cancelled wait throws <see cref="OperationCanceledException"/>.
/// Await each result only once; use <c>AsTask()</c> to combine several.
/// </summary>
public static class Wait
{
    /// <summary>Resumes in the next frame, never in this one.</summary>
    public static ValueTask NextFrame(CancellationToken cancel = default) => FrameWait.ForFrames(1, cancel);

    public static ValueTask Frames(int count, CancellationToken cancel = default) => FrameWait.ForFrames(Math.Max(count, 1), cancel);

    /// <summary>Resumes after this frame has been drawn.</summary>
    public static ValueTask EndOfFrame(CancellationToken cancel = default) => FrameWait.ForEndOfFrame(cancel);

    /// <summary>Waits in game time, which stops while the time scale is 0. Even 0 seconds wait for the next frame.</summary>
    public static ValueTask Seconds(float seconds, CancellationToken cancel = default) => FrameWait.ForTime(seconds, scaled: true, cancel);

    public static ValueTask Milliseconds(int milliseconds, CancellationToken cancel = default) => Seconds(milliseconds / 1000f, cancel);

    public static ValueTask UnscaledSeconds(float seconds, CancellationToken cancel = default) =>
        FrameWait.ForTime(seconds, scaled: false, cancel);

    /// <summary>Resumes as soon as the condition holds: at once if it already does, otherwise it is checked once a frame.</summary>
    public static ValueTask Until(Func<bool> condition, CancellationToken cancel = default)
    {
        if (cancel.IsCancellationRequested) return ValueTask.FromCanceled(cancel);
        return condition() ? ValueTask.CompletedTask : FrameWait.ForCondition(condition, cancel);
    }

    public static ValueTask While(Func<bool> condition, CancellationToken cancel = default) => Until(() => !condition(), cancel);
}

/// <summary>A routine can yield this to wait while <see cref="KeepsWaiting"/> is true, which is checked once a frame.</summary>
public abstract class FrameCondition
{
    public abstract bool KeepsWaiting { get; }
}

/// <summary>Yield this to resume after the frame has been drawn.</summary>
public sealed class EndOfFrame : FrameCondition
{
    public override bool KeepsWaiting => false;
}

/// <summary>Yield this to wait for a number of seconds, in game time or unscaled.</summary>
public sealed class SecondsPassed(float seconds, bool scaled = true) : FrameCondition
{
    readonly double until = (scaled ? Clock.Time : Clock.UnscaledTime) + seconds;

    public override bool KeepsWaiting => (scaled ? Clock.Time : Clock.UnscaledTime) < until - 5e-7;
}
