using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A handle to an animation from the current value to an end value. It starts by itself; settings are chained to its creation. Once the
/// animation has ended, the handle stays inactive, even if the engine reuses its memory for another tween. The start value is read when the
/// animation begins, after its delay. Awaiting a tween ends when it completes or is killed.
/// </summary>
public readonly struct Tween : IEquatable<Tween>
{
    readonly TweenTrack? track;
    readonly int life;

    internal Tween(TweenTrack track)
    {
        this.track = track;
        life = track.Life;
    }

    /// <summary>Animates a value of any type.</summary>
    /// <param name="blend">Interpolates between two values. With springy eases, progress may leave the range from 0 to 1.</param>
    public static Tween To<T>(Func<T> get, Action<T> set, T end, float seconds, Func<T, T, float, T> blend) =>
        new(ValueTrack<T>.Rent(get, set, end, seconds, blend));

    public static Tween To(Func<float> get, Action<float> set, float end, float seconds) =>
        To(get, set, end, seconds, static (a, b, t) => a + (b - a) * t);

    public static Tween To(Func<Vector2> get, Action<Vector2> set, Vector2 end, float seconds) => To(get, set, end, seconds, Vector2.Lerp);

    public static Tween To(Func<Vector3> get, Action<Vector3> set, Vector3 end, float seconds) => To(get, set, end, seconds, Vector3.Lerp);

    public static Tween To(Func<Color> get, Action<Color> set, Color end, float seconds) => To(get, set, end, seconds, Color.Lerp);

    /// <summary>Rotates angles in degrees, each the shortest way.</summary>
    public static Tween Turn(Func<Vector3> get, Action<Vector3> set, Vector3 end, float seconds) =>
        To(get, set, end, seconds,
            static (a, b, t) => a + new Vector3(ShortestTurn(a.X, b.X), ShortestTurn(a.Y, b.Y), ShortestTurn(a.Z, b.Z)) * t);

    /// <summary>Pushes a value away and lets it spring back to where it was.</summary>
    /// <param name="vibrato">How many times it swings, limited so that it doesn't flicker.</param>
    /// <param name="elasticity">How far it swings to the other side: 0 not at all, 1 as far as the push.</param>
    public static Tween Punch(Func<Vector3> get, Action<Vector3> set, Vector3 push, float seconds, int vibrato = 10, float elasticity = 1)
    {
        int swings = Swings(vibrato, seconds);
        return To(get, set, push, seconds, (start, by, t) => start + by * Spring(t, swings, elasticity)).WithEase(Engine.Ease.Linear);
    }

    /// <inheritdoc cref="Punch(Func{Vector3}, Action{Vector3}, Vector3, float, int, float)"/>
    public static Tween Punch(Func<Vector2> get, Action<Vector2> set, Vector2 push, float seconds, int vibrato = 10, float elasticity = 1)
    {
        int swings = Swings(vibrato, seconds);
        return To(get, set, push, seconds, (start, by, t) => start + by * Spring(t, swings, elasticity)).WithEase(Engine.Ease.Linear);
    }

    /// <summary>Advances the tweens that were set to manual steps.</summary>
    public static void StepManually(float scaledSeconds, float unscaledSeconds) =>
        TweenSystem.Advance(manual: true, scaledSeconds, unscaledSeconds);

    /// <summary>False if there is no tween, or it has ended or been killed.</summary>
    public bool IsActive => track != null && track.Life == life;

    /// <summary>Jumps to the end; callbacks on the way and at the end run during this call.</summary>
    public void Complete()
    {
        if (IsActive) track!.Complete();
    }

    /// <summary>Stops where it is, without the completion callback.</summary>
    public void Kill()
    {
        if (IsActive) track!.Kill();
    }

    /// <summary>Shows the start now instead of at the frame's next tween step, so that nothing earlier is drawn.</summary>
    public void ShowBeginning()
    {
        if (IsActive) track!.Run(0);
    }

    /// <summary>Starts over, with its delay.</summary>
    public void Restart()
    {
        if (IsActive) track!.Restart();
    }

    public TaskAwaiter GetAwaiter() => Wait().GetAwaiter();

    /// <summary>Completes with the tween. Cancelling kills the tween where it is and cancels the task.</summary>
    public Task Wait(CancellationToken cancel = default)
    {
        if (cancel.IsCancellationRequested)
        {
            Kill();
            return Task.FromCanceled(cancel);
        }
        if (!IsActive) return Task.CompletedTask;
        return cancel.CanBeCanceled ? WaitOrKill(this, cancel) : track!.WhenOver();
    }

    static async Task WaitOrKill(Tween tween, CancellationToken cancel)
    {
        bool wasCancelled = false;
        void Stop()
        {
            if (!tween.IsActive) return;
            wasCancelled = true;
            tween.Kill();
        }
        using (cancel.UnsafeRegister(_ => { if (MainThread.IsCurrent) Stop(); else MainThread.Post(Stop); }, null))
            await tween.track!.WhenOver();
        if (wasCancelled) throw new OperationCanceledException(cancel);
    }

    public bool Equals(Tween other) => track == other.track && life == other.life;
    public override bool Equals(object? other) => other is Tween tween && Equals(tween);
    public override int GetHashCode() => HashCode.Combine(track, life);
    public static bool operator ==(Tween left, Tween right) => left.Equals(right);
    public static bool operator !=(Tween left, Tween right) => !left.Equals(right);

    static float ShortestTurn(float from, float to) => MathF.IEEERemainder(to - from, 360);

    static int Swings(int vibrato, float seconds)
    {
        const float shortestSwing = 0.07f;      // four frames: anything faster only flickers
        return Math.Clamp(vibrato, 1, Math.Max(2, (int)(seconds / shortestSwing)));
    }

    /// <summary>Alternating half-waves that shrink evenly, the first as high as the push.</summary>
    static float Spring(float t, int swings, float elasticity)
    {
        if (t >= 1) return 0;
        int swing = (int)(t * swings);
        float height = 1 - swing / (float)swings;
        return MathF.Sin(MathF.PI * (t * swings - swing)) * height * (swing % 2 == 0 ? 1 : -elasticity);
    }

    /// <exception cref="ArgumentException">The ease follows a curve: pass that instead.</exception>
    public Tween WithEase(Ease ease)
    {
        if (ease is Engine.Ease.AnimationCurve or Engine.Ease.Custom)
            throw new ArgumentException($"{ease} needs a curve; hand over the curve itself.", nameof(ease));
        _ = Eases.Apply(ease, 0);       // rejects invalid eases here, not in some later frame
        Setting.SetEase(ease, null);
        return this;
    }

    /// <summary>Follows a curve from 0 to 1. Null changes nothing, so an authored curve may be missing.</summary>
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

    /// <param name="count">The number of loops; -1 repeats until the tween is stopped.</param>
    /// <param name="backAndForth">Whether every second loop runs backwards; sequences can't.</param>
    public Tween WithLoops(int count = -1, bool backAndForth = false)
    {
        if (backAndForth && track is SequenceTrack) throw new NotSupportedException("A sequence can't run backwards.");
        OwnTime.Loops = count < 0 ? -1 : Math.Max(count, 1);
        track!.GoesBackAndForth = backAndForth;
        return this;
    }

    /// <summary>Keeps its speed while game time is slowed down or stopped.</summary>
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

    /// <summary>Kills the tween once the object is destroyed.</summary>
    public Tween WithOwner(EngineObject owner)
    {
        Setting.Owner = owner;
        return this;
    }

    /// <summary>Called once when the tween reaches its end, including by <see cref="Complete"/>; never when it is killed.</summary>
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

    internal TweenTrack Setting =>
        IsActive ? track! : throw new InvalidOperationException("The tween has ended and takes no more settings; start a new one.");

    TweenTrack OwnTime =>
        Setting.Parent is null ? track! : throw new InvalidOperationException("Set a tween's times before it joins a sequence.");
}
