namespace Engine;

/// <summary>
/// The state behind a <see cref="Tween"/>: its time, its settings and its end. Ended tracks are reused for later tweens;
/// <see cref="Life"/> tells their handles apart.
/// </summary>
abstract class TweenTrack
{
    /// <summary>Half a microsecond of tolerance for rounding errors in summed frame times.</summary>
    const float Rounding = 5e-7f;

    float waited, position;
    int loopsLeft;
    bool hasBegun, isGoingBack;
    Pledge? waiters;

    /// <summary>Incremented when the tween ends, which invalidates its handles.</summary>
    public int Life { get; private set; }

    /// <summary>Incremented whenever the tween ends or restarts, so that a step in progress can tell that it is outdated.</summary>
    public int Turn { get; private set; }

    public bool IsOver { get; private set; }

    /// <summary>In a sequence: whether it has reached its end in this loop.</summary>
    public bool IsFinished { get; private set; }

    public int BornInFrame { get; private set; }

    public SequenceTrack? Parent { get; set; }
    public bool IsManual { get; set; }
    public bool IsUnscaled { get; set; }
    public float Delay { get; set; }
    public Action? Completed { get; set; }
    public Action? Killed { get; set; }

    /// <summary>Once this object is destroyed, the tween is killed.</summary>
    public EngineObject? Owner { get; set; }

    /// <summary>The number of loops; -1 repeats until it is stopped.</summary>
    public int Loops { get; set; }

    /// <summary>Whether every second loop runs backwards.</summary>
    public bool GoesBackAndForth { get; set; }

    /// <summary>Sets the easing of each loop; a sequence leaves that to its tweens.</summary>
    public virtual void SetEase(Ease ease, AnimationCurve? curve) =>
        throw new NotSupportedException("Give the tweens of a sequence their eases, not the sequence.");

    /// <summary>The length of one loop in seconds.</summary>
    protected abstract float Length { get; }

    /// <summary>Seconds from the start of the delay to the end of the last loop.</summary>
    public float WholeLength => Delay + (Loops < 0 ? float.PositiveInfinity : Length * Loops);

    /// <summary>Called once, when the delay is over.</summary>
    protected abstract void Begin();

    /// <summary>Shows the state at a time in the loop. It may run callbacks that end or restart this tween.</summary>
    protected abstract void MoveTo(float time);

    /// <summary>Prepares for another loop.</summary>
    protected virtual void Rewind() { }

    protected virtual void Clear() { }

    protected abstract void ReturnToPool();

    protected void Start()
    {
        IsOver = IsFinished = false;
        BornInFrame = Clock.Frame;
        Loops = 1;
        loopsLeft = 0;
        waited = position = 0;
        hasBegun = isGoingBack = false;
        TweenSystem.Add(this);
    }

    /// <summary>Advances the tween. If its value can't be read or set, the tween ends, as it would fail again in every frame.</summary>
    public void Run(float seconds)
    {
        try { Advance(seconds); }
        catch (Exception error)
        {
            End();
            EngineLog.Exception(error, Owner);
        }
    }

    /// <summary>Runs a callback and logs its exception, so that everything else still gets its turn.</summary>
    protected void Call(Action? callback)
    {
        try { callback?.Invoke(); }
        catch (Exception error) { EngineLog.Exception(error, Owner); }
    }

    void Advance(float seconds)
    {
        if (IsOver || IsFinished) return;
        if (Owner is { IsDestroyed: true }) { Kill(); return; }
        if (waited < Delay)
        {
            float wait = MathF.Min(Delay - waited, seconds);
            waited += wait;
            seconds -= wait;
            if (Delay - waited > Rounding) return;
            waited = Delay;
        }
        if (!hasBegun)
        {
            hasBegun = true;
            loopsLeft = Loops;
            Begin();
        }
        int turn = Turn;
        while (true)
        {
            float length = Length, next = position + seconds;
            if (next >= length - Rounding) next = length;
            seconds -= next - position;
            position = next;
            MoveTo(isGoingBack ? length - next : next);
            if (turn != Turn || next < length) return;
            if (loopsLeft == 1) { Finish(); return; }
            if (loopsLeft > 0) loopsLeft--;
            if (GoesBackAndForth) isGoingBack = !isGoingBack;
            position = 0;
            Rewind();
            // An endless tween without length would never leave this loop.
            if (seconds <= 0 || length <= 0 && loopsLeft < 0) return;
        }
    }

    /// <summary>Jumps to the end and runs everything on the way; an endless tween ends with its current loop.</summary>
    public void Complete()
    {
        if (IsOver) return;
        if (Loops < 0) Loops = loopsLeft = 1;
        Run(float.PositiveInfinity);
    }

    public void Kill()
    {
        if (IsOver) return;
        var killed = Killed;
        var told = waiters;
        End();
        Call(killed);
        told?.Keep();
    }

    /// <summary>Starts over, including the delay, from the original start value.</summary>
    public void Restart()
    {
        Turn++;
        IsFinished = false;
        waited = position = 0;
        isGoingBack = false;
        loopsLeft = Loops;
        if (hasBegun) Rewind();
    }

    void Finish()
    {
        var completed = Completed;
        var told = waiters;
        if (Parent is null) End(); else IsFinished = true;
        Call(completed);
        told?.Keep();
    }

    void End()
    {
        if (IsOver) return;
        IsOver = true;
        Life++;
        Turn++;
    }

    /// <summary>Completes when the tween does, or when it is killed.</summary>
    public Task WhenOver() => (waiters ??= new()).Task;

    public void Recycle()
    {
        if (!IsOver) End();
        waiters?.Keep();
        waiters = null;
        Completed = Killed = null;
        Owner = null;
        Parent = null;
        IsManual = IsUnscaled = GoesBackAndForth = false;
        Delay = 0;
        Clear();
        ReturnToPool();
    }
}

/// <summary>Animates one value from its current value to an end value.</summary>
sealed class ValueTrack<T> : TweenTrack
{
    static readonly Stack<ValueTrack<T>> pool = new();

    Func<T> get = null!;
    Action<T> set = null!;
    Func<T, T, float, T> blend = null!;
    T from = default!, to = default!;
    float length;
    Ease ease;
    AnimationCurve? curve;

    public static ValueTrack<T> Rent(Func<T> get, Action<T> set, T to, float seconds, Func<T, T, float, T> blend)
    {
        var track = pool.Count > 0 ? pool.Pop() : new ValueTrack<T>();
        track.get = get;
        track.set = set;
        track.to = to;
        track.length = MathF.Max(seconds, 0);
        track.blend = blend;
        track.ease = Ease.Unset;
        track.Start();
        return track;
    }

    public override void SetEase(Ease ease, AnimationCurve? curve)
    {
        this.ease = ease;
        this.curve = curve;
    }

    protected override float Length => length;

    protected override void Begin() => from = get();

    protected override void MoveTo(float time)
    {
        float progress = length > 0 ? time / length : 1;
        // Some eases just miss their end values; a tween must not.
        if (curve != null) progress = curve.Evaluate(progress);
        else if (progress is > 0 and < 1) progress = Eases.Apply(ease, progress);
        set(blend(from, to, progress));
    }

    protected override void Clear()
    {
        get = null!;
        set = null!;
        blend = null!;
        curve = null;
        from = to = default!;
    }

    protected override void ReturnToPool() => pool.Push(this);
}
