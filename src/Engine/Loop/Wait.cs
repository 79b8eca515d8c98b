namespace Engine;

/// <summary>
/// Waits of the main thread, each looked at once a frame after the updates. A cancelled wait raises
/// <see cref="OperationCanceledException"/>. Await each result once; use <c>AsTask()</c> to combine several.
/// </summary>
public static class Wait
{
    /// <summary>Goes on in the next frame, never in this one.</summary>
    public static ValueTask NextFrame(CancellationToken cancel = default) => FrameWait.ForFrames(1, cancel);

    public static ValueTask Frames(int count, CancellationToken cancel = default) => FrameWait.ForFrames(Math.Max(count, 1), cancel);

    /// <summary>Goes on after this frame has been drawn.</summary>
    public static ValueTask EndOfFrame(CancellationToken cancel = default) => FrameWait.ForEndOfFrame(cancel);

    /// <summary>Waits in game time, which stands still while the time scale is 0. Even 0 seconds wait for the next frame.</summary>
    public static ValueTask Seconds(float seconds, CancellationToken cancel = default) => FrameWait.ForTime(seconds, scaled: true, cancel);

    public static ValueTask Milliseconds(int milliseconds, CancellationToken cancel = default) => Seconds(milliseconds / 1000f, cancel);

    public static ValueTask UnscaledSeconds(float seconds, CancellationToken cancel = default) =>
        FrameWait.ForTime(seconds, scaled: false, cancel);

    /// <summary>Goes on as soon as the condition holds: at once if it holds now, else tested once a frame.</summary>
    public static ValueTask Until(Func<bool> condition, CancellationToken cancel = default)
    {
        if (cancel.IsCancellationRequested) return ValueTask.FromCanceled(cancel);
        return condition() ? ValueTask.CompletedTask : FrameWait.ForCondition(condition, cancel);
    }

    public static ValueTask While(Func<bool> condition, CancellationToken cancel = default) => Until(() => !condition(), cancel);
}

/// <summary>Something a routine can yield: it is asked once a frame whether the routine has to wait on.</summary>
public abstract class FrameCondition
{
    public abstract bool KeepsWaiting { get; }
}

/// <summary>Yielded by a routine that goes on after the frame has been drawn.</summary>
public sealed class EndOfFrame : FrameCondition
{
    public override bool KeepsWaiting => false;
}

/// <summary>Yielded by a routine that waits for a time, in game seconds or in unscaled ones.</summary>
public sealed class SecondsPassed(float seconds, bool scaled = true) : FrameCondition
{
    readonly double until = (scaled ? Clock.Time : Clock.UnscaledTime) + seconds;

    public override bool KeepsWaiting => (scaled ? Clock.Time : Clock.UnscaledTime) < until - 5e-7;
}
