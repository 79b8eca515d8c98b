using Engine;

namespace Larkspur.Tweening;

/// <summary>Plays one tween on its object, by itself when the object appears.</summary>
public class TweenAnimator : Component, ITweenAnimator
{
    [Authored] TweenEntry tween = new();
    [Authored] bool autoPlay = true;

    public virtual bool IsAnimating => tween.Tween.IsAnimating;

    /// <summary>What it plays. Another entry is played from its authored values.</summary>
    [NotAuthored]
    public TweenEntry Tween
    {
        get => tween;
        set
        {
            tween = value;
            tween.ResetCurrentTween();
        }
    }

    public void Play()
    {
        Stop();
        tween.Tween.Play(Transform);
    }

    /// <summary>Waits first, now and in later plays.</summary>
    public void PlayWithDelay(float delay)
    {
        tween.Tween.SetDelayOverride(delay);
        Play();
    }

    public void Stop() => tween.Tween.Stop();

    public void Reset() => tween.Tween.Reset(Transform);

    protected override void OnEnable()
    {
        if (autoPlay) Play();
    }

    protected override void OnDisable()
    {
        Stop();
        Reset();
    }
}
