namespace Engine;

/// <summary>Advances all running tweens, in the order they began.</summary>
static class TweenSystem
{
    static readonly List<TweenTrack?> running = [];

    public static void Add(TweenTrack track) => running.Add(track);

    /// <summary>Hands a tween over to the sequence that it joined.</summary>
    public static void Remove(TweenTrack track)
    {
        int at = running.LastIndexOf(track);
        if (at >= 0) running[at] = null;        // a step may be in progress: the gap closes after it
    }

    /// <summary>Advances the tweens that aren't stepped manually, and recycles those that have ended.</summary>
    public static void Step()
    {
        Advance(manual: false, Clock.DeltaTime, Clock.UnscaledDeltaTime);

        // Ended tracks may be reused only here, where no tween's own code is on the stack.
        int kept = 0;
        for (int i = 0; i < running.Count; i++)
        {
            var track = running[i];
            if (track is null) continue;
            if (track.IsOver) track.Recycle();
            else running[kept++] = track;
        }
        running.RemoveRange(kept, running.Count - kept);
    }

    public static void Advance(bool manual, float scaledSeconds, float unscaledSeconds)
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
        {
            var track = running[i];
            if (track is null || track.IsOver || track.IsManual != manual) continue;
            // If it began in this frame, it wasn't there yet while the frame's time passed: it shows its start.
            bool isNew = !manual && track.BornInFrame == Clock.Frame;
            track.Run(isNew ? 0 : track.IsUnscaled ? unscaledSeconds : scaledSeconds);
        }
    }

    public static void Reset() => running.Clear();
}
