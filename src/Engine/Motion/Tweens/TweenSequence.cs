using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Tweens and callbacks on a timeline, which must be complete before it starts. A sequence converts to a <see cref="Tween"/>, and
/// everything said there applies to it too.
/// </summary>
public readonly struct TweenSequence
{
    readonly Tween tween;

    /// <summary>Starts an empty sequence.</summary>
    public TweenSequence() => tween = new Tween(SequenceTrack.Rent());

    /// <summary>Adds a tween after everything in the sequence so far.</summary>
    public TweenSequence Append(Tween next) => Insert(Track.End, next);

    public TweenSequence AppendCallback(Action callback) => InsertCallback(Track.End, callback);

    public TweenSequence AppendInterval(float seconds)
    {
        Track.Prolong(seconds);
        return this;
    }

    /// <summary>Adds a tween that starts at a given time in the sequence.</summary>
    public TweenSequence Insert(float at, Tween next)
    {
        Track.Add(at, next.Setting);
        return this;
    }

    public TweenSequence InsertCallback(float at, Action callback)
    {
        Track.Add(at, callback);
        return this;
    }

    public bool IsActive => tween.IsActive;

    /// <inheritdoc cref="Tween.Complete"/>
    public void Complete() => tween.Complete();

    /// <inheritdoc cref="Tween.Kill"/>
    public void Kill() => tween.Kill();

    /// <inheritdoc cref="Tween.Restart"/>
    public void Restart() => tween.Restart();

    /// <inheritdoc cref="Tween.OnComplete"/>
    public Tween OnComplete(Action callback) => tween.OnComplete(callback);

    /// <inheritdoc cref="Tween.Wait"/>
    public Task Wait(CancellationToken cancel = default) => tween.Wait(cancel);

    public TaskAwaiter GetAwaiter() => tween.GetAwaiter();

    public static implicit operator Tween(TweenSequence sequence) => sequence.tween;

    SequenceTrack Track => (SequenceTrack)tween.Setting;
}

/// <summary>Plays tweens and callbacks at their times.</summary>
sealed class SequenceTrack : TweenTrack
{
    static readonly Stack<SequenceTrack> pool = new();

    readonly List<SequenceItem> items = [];
    float end, now;
    int next;
    bool hasBegun;

    public static SequenceTrack Rent()
    {
        var track = pool.Count > 0 ? pool.Pop() : new SequenceTrack();
        track.Start();
        return track;
    }

    /// <summary>The start time of the next appended item: after everything so far.</summary>
    public float End => end;

    protected override float Length => end;

    public void Add(float start, TweenTrack track)
    {
        if (track.IsOver || track.Parent != null || track == this)
            throw new InvalidOperationException("Only a running tween that is in no other sequence can join one.");
        if (float.IsInfinity(track.WholeLength))
            throw new ArgumentException("An endless tween would keep the sequence from ever ending.", nameof(track));
        Insert(new(MathF.Max(start, 0), track, null), track.WholeLength);
        TweenSystem.Remove(track);
        track.Parent = this;
    }

    public void Add(float start, Action callback) => Insert(new(MathF.Max(start, 0), null, callback), 0);

    public void Prolong(float seconds) => end += MathF.Max(seconds, 0);

    void Insert(SequenceItem item, float length)
    {
        if (hasBegun) throw new InvalidOperationException("The sequence already runs; build it whole before its first frame.");
        int at = items.Count;
        while (at > 0 && items[at - 1].Start > item.Start) at--;
        items.Insert(at, item);
        end = MathF.Max(end, item.Start + length);
    }

    protected override void Begin() => hasBegun = true;

    /// <summary>Goes from one item's start to the next, so that even a long step runs everything in order.</summary>
    protected override void MoveTo(float time)
    {
        int turn = Turn;
        while (true)
        {
            float until = next < items.Count ? MathF.Min(items[next].Start, time) : time, passed = until - now;
            now = until;
            for (int i = 0; i < next && passed > 0; i++)
            {
                items[i].Track?.Run(passed);
                if (turn != Turn) return;
            }
            if (next == items.Count || items[next].Start > time) break;
            var item = items[next++];
            item.Track?.Run(0);
            Call(item.Callback);
            if (turn != Turn) return;
        }
        if (time < end) return;
        // Rounding errors in summed frame times may leave a tween just short of its end.
        for (int i = 0; i < items.Count; i++)
        {
            items[i].Track?.Run(float.PositiveInfinity);
            if (turn != Turn) return;
        }
    }

    protected override void Rewind()
    {
        next = 0;
        now = 0;
        foreach (var item in items) item.Track?.Restart();
    }

    protected override void Clear()
    {
        foreach (var item in items) item.Track?.Recycle();
        items.Clear();
        end = now = 0;
        next = 0;
        hasBegun = false;
    }

    protected override void ReturnToPool() => pool.Push(this);
}

/// <summary>An item on a sequence's timeline: a tween that starts, or a callback.</summary>
readonly record struct SequenceItem(float Start, TweenTrack? Track, Action? Callback);
