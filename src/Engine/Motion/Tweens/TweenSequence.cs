using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Tweens and callbacks at their times, built whole before it first moves. Everything that holds for a <see cref="Tween"/>
/// holds for a sequence, which converts to one.
/// </summary>
public readonly struct TweenSequence
{
    readonly Tween tween;

    /// <summary>Starts an empty sequence.</summary>
    public TweenSequence() => tween = new Tween(SequenceTrack.Rent());

    /// <summary>Adds a tween after all that is in the sequence so far.</summary>
    public TweenSequence Append(Tween next) => Insert(Track.End, next);

    public TweenSequence AppendCallback(Action callback) => InsertCallback(Track.End, callback);

    public TweenSequence AppendInterval(float seconds)
    {
        Track.Prolong(seconds);
        return this;
    }

    /// <summary>Adds a tween that begins at a time of the sequence.</summary>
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
