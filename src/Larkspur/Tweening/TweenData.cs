using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

/// <summary>An authored tween: which object below a root it animates, how, for how long, after which delay and with which easing.</summary>
public sealed class TweenData
{
    public string tweenName = "";

    /// <summary>Names below the root, joined by slashes; blank for the root itself.</summary>
    public string targetPath = "";

    public AnimationType animationType;
    public float duration = 1;
    public float delay;
    public Ease easing = Ease.InOutQuad;

    /// <summary>Used where <see cref="easing"/> is <see cref="Ease.AnimationCurve"/>.</summary>
    public AnimationCurve easingCurve = AnimationCurve.Linear(0, 0, 1, 1);

    /// <summary>Whether a sequence starts again when it ends.</summary>
    public bool loop;

    /// <summary>Start and end; types with a single number use x.</summary>
    public Vector3 from, to = Vector3.One;

    public List<ChildTween> childTweens = [];
    public List<Group> groups = [];

    Tween currentTween;
    string? targetOverride;
    float durationOverride = -1, delayOverride = -1;

    /// <summary>Raised when the tween reaches its end, but not when it is stopped.</summary>
    public event Action? OnComplete;

    public bool IsAnimating { get; private set; }

    /// <summary>The tween that <see cref="AnimationType.Custom"/> plays.</summary>
    [NotAuthored] public Tween customTween { get; set; }

    /// <summary>In seconds, including the delay.</summary>
    public float Duration => GetDuration(addDelay: true);

    /// <summary>Overrides the target's path. Null restores it; an empty text means the root.</summary>
    public void SetTargetOverride(string? path) => targetOverride = path;

    public void SetDurationOverride(float seconds) => durationOverride = seconds;

    public void SetDelayOverride(float seconds) => delayOverride = seconds;

    public float GetDuration(bool addDelay)
    {
        float length = duration;
        if (animationType == AnimationType.Sequence)
        {
            length = 0;
            foreach (var child in childTweens)
            {
                var entry = child.Tween;
                float ownDelay = entry.OverrideDelay > 0 ? entry.OverrideDelay : entry.Tween.delay;
                float ownDuration = entry.OverrideDuration > 0 ? entry.OverrideDuration : entry.Tween.GetDuration(addDelay: false);
                length = MathF.Max(length, child.StartTime + ownDelay + ownDuration);
            }
        }
        return addDelay ? length + delay : length;
    }

    /// <exception cref="InvalidOperationException">There is nothing at the path.</exception>
    public Transform GetTarget(Transform root)
    {
        string path = targetOverride ?? targetPath;
        if (string.IsNullOrWhiteSpace(path)) return root;
        return root.Find(path)
            ?? throw new InvalidOperationException($"There is nothing at \"{path}\" below \"{root.Object.Name}\" for a tween to move.");
    }

    /// <summary>An independent copy, which isn't playing.</summary>
    public TweenData Clone()
    {
        var copy = (TweenData)MemberwiseClone();
        copy.childTweens = [.. childTweens.Select(c => new ChildTween { StartTime = c.StartTime, Tween = c.Tween.Clone() })];
        copy.currentTween = default;
        copy.IsAnimating = false;
        return copy;
    }

    Vector3? startPosition, startRotation, startScale;
    float? startOpacity;

    /// <summary>Starts the tween. If it is already playing, both continue side by side.</summary>
    public Tween Play(Transform root)
    {
        var target = GetTarget(root);
        startPosition = target.LocalPosition;
        startRotation = target.LocalAngles;
        startScale = target.LocalScale;
        if (animationType == AnimationType.None)
        {
            currentTween = default;
            IsAnimating = false;
            OnComplete?.Invoke();
            return default;
        }
        currentTween = animationType == AnimationType.Sequence ? CreateSequence(root) : CreateTween(target);
        IsAnimating = currentTween.IsActive;
        if (!IsAnimating) return currentTween;
        OnComplete += EndAnimating;
        var started = currentTween;
        started.ShowBeginning();
        return started;
    }

    void EndAnimating()
    {
        IsAnimating = false;
        OnComplete -= EndAnimating;
    }

    Tween CreateSequence(Transform root)
    {
        var sequence = new TweenSequence();
        foreach (var child in childTweens) sequence.InsertCallback(child.StartTime, () => child.Tween.Tween.Play(root));
        sequence.InsertCallback(GetDuration(addDelay: true), () =>
        {
            if (loop) sequence.Restart(); else OnComplete?.Invoke();
        });
        return ((Tween)sequence).WithOwner(root.Object);
    }

    Tween CreateTween(Transform target)
    {
        float seconds = durationOverride >= 0 ? durationOverride : duration, wait = delayOverride >= 0 ? delayOverride : delay;
        var tween = CreateMovement(target, seconds);
        if (!tween.IsActive) return tween;
        // Custom easing has neither a formula nor a curve here, so it is linear.
        if (animationType != AnimationType.Custom)
            tween = easing == Ease.AnimationCurve
                ? tween.WithEase(easingCurve)
                : tween.WithEase(easing == Ease.Custom ? Ease.Linear : easing);
        if (wait > 0) tween.WithDelay(wait);
        return tween.OnComplete(() => OnComplete?.Invoke());
    }

    Tween CreateMovement(Transform target, float seconds)
    {
        switch (animationType)
        {
            case AnimationType.Scale:
                target.LocalScale = from;
                return target.TweenScale(to, seconds);
            case AnimationType.ScaleUniform:
                target.LocalScale = new(from.X);
                return target.TweenScale(to.X, seconds);
            case AnimationType.ScaleUniformTo:
                return target.TweenScale(to.X, seconds);
            case AnimationType.Translate:
                target.Position = from;
                return target.TweenPosition(to, seconds);
            case AnimationType.TranslateLocal:
                target.LocalPosition = from;
                return target.TweenLocalPosition(to, seconds);
            case AnimationType.TranslateRelative:
                return target.TweenPosition(target.Position + to, seconds);
            case AnimationType.TranslateTo:
                return target.TweenPosition(to, seconds);
            case AnimationType.TranslateRelativeFrom:
                var end = target.Position;
                target.Position = end + from;
                return target.TweenPosition(end, seconds);
            case AnimationType.TranslateLocalFrom:
                var localEnd = target.LocalPosition;
                target.LocalPosition = localEnd + from;
                return target.TweenLocalPosition(localEnd, seconds);
            case AnimationType.TranslateAnchoredPosition:
                if (target is not RectTransform rect)
                    throw new InvalidCastException(
                        $"\"{target.Object.Name}\" isn't a rectangle on the screen, so its anchored position can't be moved.");
                rect.AnchoredPosition = new(from.X, from.Y);
                return rect.TweenAnchoredPosition(new(to.X, to.Y), seconds);
            case AnimationType.Rotate:
                target.Angles = from;
                return target.TweenAngles(to, seconds);
            case AnimationType.RotateLocal:
                target.LocalAngles = from;
                return target.TweenLocalAngles(to, seconds);
            case AnimationType.RotateZ:
                target.Angles = target.Angles with { Z = from.X };
                return target.TweenAngles(target.Angles with { Z = to.X }, seconds);
            case AnimationType.RotateZLocal:
                target.LocalAngles = target.LocalAngles with { Z = from.X };
                return target.TweenLocalAngles(target.LocalAngles with { Z = to.X }, seconds);
            case AnimationType.RotateZRelative:
                var turned = target.Angles;
                return target.TweenLocalAngles(turned with { Z = turned.Z + to.X }, seconds);
            case AnimationType.Fade:
                return CreateFade(target, seconds);
            case AnimationType.Custom:
                return customTween;
            default:
                throw new InvalidOperationException($"Invalid animation type: {animationType}");
        }
    }

    Tween CreateFade(Transform target, float seconds)
    {
        if (Opacity.Of(target.Object) is not { } opacity)
        {
            EngineLog.Error($"{target.Object.Name} has no canvas group, image or sprite to fade.", target.Object);
            return default;
        }
        startOpacity = opacity.Value;
        opacity.Value = from.X;
        return Tween.To(() => opacity.Value, value => opacity.Value = value, to.X, seconds).WithOwner(target.Object);
    }

    /// <summary>Stops in place, including all tweens of a sequence. Doesn't raise <see cref="OnComplete"/>.</summary>
    public void Stop()
    {
        foreach (var child in childTweens) child.Tween.Tween.Stop();
        currentTween.Kill();
        currentTween = default;
        EndAnimating();
    }

    /// <summary>Restores everything to how it was when the last play began.</summary>
    public void Reset(Transform root)
    {
        // Resets later tweens first, so that an object with several returns to how it was before the earliest.
        if (animationType == AnimationType.Sequence)
            foreach (var child in childTweens.OrderByDescending(c => c.StartTime)) child.Tween.Tween.Reset(root);
        var target = GetTarget(root);
        if (startPosition is { } position) target.LocalPosition = position;
        if (startRotation is { } angles) target.LocalAngles = angles;
        if (startScale is { } scale) target.LocalScale = scale;
        if (startOpacity is { } alpha && Opacity.Of(target.Object) is { } opacity) opacity.Value = alpha;
        EndAnimating();
    }

    /// <summary>Copies the start values of another play of the same tween, so that <see cref="Reset"/> can restore them.</summary>
    public void CopyStartValues(TweenData other)
    {
        startPosition = other.startPosition;
        startRotation = other.startRotation;
        startScale = other.startScale;
        startOpacity = other.startOpacity;
    }

    /// <summary>A tween of a sequence and when it starts.</summary>
    public sealed class ChildTween
    {
        public TweenEntry Tween = new();
        public float StartTime;
    }

    /// <summary>A coloured label that helps authors to tell a sequence's tweens apart.</summary>
    public sealed class Group
    {
        public string GroupName = "";
        public Color GroupColour = Color.White;
    }
}

/// <summary>A tween that several components share.</summary>
public sealed class TweenPreset : SettingsAsset
{
    public TweenData Tween = new();
}

/// <summary>What an authored tween animates. "From" types start away from the current value, "To" types start at it.</summary>
public enum AnimationType
{
    None = 0,
    Sequence = 1,
    Scale = 100,
    ScaleUniform = 101,
    ScaleUniformTo = 102,
    Translate = 200,
    TranslateLocal = 201,
    TranslateRelative = 202,
    TranslateTo = 203,
    TranslateRelativeFrom = 204,
    TranslateLocalFrom = 205,
    TranslateAnchoredPosition = 206,
    Rotate = 300,
    RotateLocal = 301,
    RotateZ = 302,
    RotateZLocal = 303,
    RotateZRelative = 304,
    Fade = 400,
    Custom = 999999,
}
