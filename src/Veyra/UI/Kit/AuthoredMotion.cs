using System.Numerics;
using Larkspur.Tweening;
using Larkspur.Widgets;

namespace Veyra.UI;

/// <summary>Lets an animation clip call code that isn't on its object.</summary>
public sealed class AnimationEventHandler : Component
{
    [NotAuthored] public Action? AnimEvent01Triggered { get; set; }

    public void AnimEvent_Event01Triggered() => AnimEvent01Triggered?.Invoke();
}

/// <summary>Lets a template define what happens when a tween ends.</summary>
public sealed class TweenSceneCallbacks : Component
{
    [Authored] AuthoredEvent onComplete = new();
    [Authored] TweenAnimator tweenAnimator = null!;
    [Authored] bool runCompleteOnDisable;

    protected override void Awake() => tweenAnimator.Tween.Tween.OnComplete += onComplete.Invoke;

    protected override void OnDisable()
    {
        if (runCompleteOnDisable) onComplete.Invoke();
    }

    protected override void OnDestroy() => tweenAnimator.Tween.Tween.OnComplete -= onComplete.Invoke;
}

/// <summary>Moves, turns or scales its object along a curve, for ever.</summary>
public sealed class UIBasicAnimation : Component
{
    public enum AnimationType { translation = 0, rotation = 1, scale = 2 }

    public enum WrapMode { PingPong, Loop }

    [Authored] AnimationType animationType;
    [Authored] WrapMode wrapMode;
    [Authored] Vector3 start, end;
    [Authored] bool animateX = true, animateY = true, animateZ = true;
    [Authored] AnimationCurve curve = new(new CurveKey(0, 0), new CurveKey(1, 1));

    /// <summary>How many times per second it runs through the curve.</summary>
    [Authored] float speed = 1;

    /// <summary>Whether start and end are relative to the object's initial value.</summary>
    [Authored] bool relative;

    [Authored] float t;
    [Authored] bool reverse;
    Vector3? first;

    Vector3 Animated
    {
        get => animationType switch
        {
            AnimationType.translation => Transform.LocalPosition,
            AnimationType.rotation => Transform.LocalAngles,
            _ => Transform.LocalScale,
        };
        set
        {
            if (animationType == AnimationType.translation) Transform.LocalPosition = value;
            else if (animationType == AnimationType.rotation) Transform.LocalAngles = value;
            else Transform.LocalScale = value;
        }
    }

    protected override void Update()
    {
        t += speed * Clock.DeltaTime * (reverse ? -1 : 1);
        if (wrapMode == WrapMode.PingPong && t is < 0 or > 1) (t, reverse) = (Math.Clamp(t, 0, 1), !reverse);
        else if (t > 1) (t, reverse) = (t % 1, false);
        var now = Animated;
        first ??= now;
        var target = Vector3.Lerp(start, end, Math.Clamp(curve.Evaluate(t), 0, 1)) + (relative ? first.Value : Vector3.Zero);
        Animated = new(animateX ? target.X : now.X, animateY ? target.Y : now.Y, animateZ ? target.Z : now.Z);
    }
}

/// <summary>A fly-out placed directly in a template, with an effect where its pictures arrive.</summary>
public sealed class FlyoutParticlesSceneBehaviour : Component
{
    [Authored] ParticleSystem? flyoutParticleSystem, onFlyoutParticleDestroyedPfx;

    public FlyoutParticles FlyoutParticles = new();

    [NotAuthored] public Transform? FlyoutTargetTransform { get; private set; }

    /// <summary>Creates a target for the fly-out, for the caller to position.</summary>
    public void InitializeEmptyFlyoutTarget() =>
        FlyoutParticles.EndTarget = FlyoutTargetTransform = new SceneObject("Flyout target", Object).Transform;

    public void SetFlyoutSprite(Sprite sprite)
    {
        FlyoutParticles.SetSprite(sprite);
        if (flyoutParticleSystem != null) flyoutParticleSystem.Frames = [sprite];
    }

    public void PlayOnDestroyPFX()
    {
        if (onFlyoutParticleDestroyedPfx == null || FlyoutParticles.EndTarget is not { } target) return;
        onFlyoutParticleDestroyedPfx.Transform.Position = target.Position;
        onFlyoutParticleDestroyedPfx.Play();
    }

    protected override void Awake()
    {
        if (onFlyoutParticleDestroyedPfx != null) FlyoutParticles.OnParticlesDestroyed = delegate { PlayOnDestroyPFX(); };
    }
}
