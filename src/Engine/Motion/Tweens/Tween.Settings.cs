namespace Engine;

public readonly partial struct Tween
{
    /// <exception cref="ArgumentException">The ease follows a curve: hand that over instead.</exception>
    public Tween WithEase(Ease ease)
    {
        if (ease is Engine.Ease.AnimationCurve or Engine.Ease.Custom) throw new ArgumentException($"{ease} needs a curve; hand over the curve itself.", nameof(ease));
        _ = Eases.Apply(ease, 0);       // refuses numbers that are no ease here, not in some later frame
        Setting.SetEase(ease, null);
        return this;
    }

    /// <summary>Follows a curve over 0 to 1. Without one the default ease stays, so an authored curve may be missing.</summary>
    public Tween WithEase(AnimationCurve? curve)
    {
        if (curve != null) Setting.SetEase(Engine.Ease.AnimationCurve, curve);
        return this;
    }

    public Tween WithDelay(float seconds)
    {
        OwnTime.Delay = MathF.Max(seconds, 0);
        return this;
    }

    /// <param name="count">Rounds in all; -1 goes on until the tween is stopped.</param>
    /// <param name="backAndForth">Whether every second round runs backwards; sequences can't.</param>
    public Tween WithLoops(int count = -1, bool backAndForth = false)
    {
        if (backAndForth && track is SequenceTrack) throw new NotSupportedException("A sequence can't run backwards.");
        OwnTime.Loops = count < 0 ? -1 : Math.Max(count, 1);
        track!.GoesBackAndForth = backAndForth;
        return this;
    }

    /// <summary>Goes on at its own pace while game time is slowed down or stopped.</summary>
    public Tween WithUnscaledTime()
    {
        Setting.IsUnscaled = true;
        return this;
    }

    /// <summary>Advances only when <see cref="StepManually"/> is called.</summary>
    public Tween WithManualSteps(bool unscaled = false)
    {
        Setting.IsManual = true;
        track!.IsUnscaled = unscaled;
        return this;
    }

    /// <summary>Ends the tween, as if killed, once the object is destroyed.</summary>
    public Tween WithOwner(EngineObject owner)
    {
        Setting.Owner = owner;
        return this;
    }

    /// <summary>Called once when the tween reaches its end, also through <see cref="Complete"/>; never when it is killed.</summary>
    public Tween OnComplete(Action callback)
    {
        Setting.Completed += callback;
        return this;
    }

    /// <summary>Called when the tween is stopped before its end.</summary>
    public Tween OnKill(Action callback)
    {
        Setting.Killed += callback;
        return this;
    }

    internal TweenTrack Setting => IsActive ? track! : throw new InvalidOperationException("The tween has ended and takes no more settings; start a new one.");

    TweenTrack OwnTime => Setting.Parent is null ? track! : throw new InvalidOperationException("Set a tween's times before it joins a sequence.");
}
