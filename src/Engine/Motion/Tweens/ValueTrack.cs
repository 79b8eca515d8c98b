namespace Engine;

/// <summary>Moves one value from where it is to an end value.</summary>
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
        // Some eases miss their ends by a hair; a tween doesn't.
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
