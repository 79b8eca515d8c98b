using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

public sealed partial class TweenData
{
    Vector3? startPosition, startRotation, startScale;
    float? startOpacity;

    /// <summary>Starts the movement; one that is under way goes on beside it.</summary>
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
        // What follows no formula and has no curve of its own moves evenly.
        if (animationType != AnimationType.Custom)
            tween = easing == Ease.AnimationCurve ? tween.WithEase(easingCurve) : tween.WithEase(easing == Ease.Custom ? Ease.Linear : easing);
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
                    throw new InvalidCastException($"\"{target.Object.Name}\" is no rectangle of the interface, so its anchored position can't be moved.");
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

    /// <summary>Stops where it is, with all tweens of a sequence, and raises nothing.</summary>
    public void Stop()
    {
        foreach (var child in childTweens) child.Tween.Tween.Stop();
        currentTween.Kill();
        currentTween = default;
        EndAnimating();
    }

    /// <summary>Puts everything back to where it was when the last play began.</summary>
    public void Reset(Transform root)
    {
        // Later tweens go back first, so that a target of several keeps what it was before the earliest.
        if (animationType == AnimationType.Sequence)
            foreach (var child in childTweens.OrderByDescending(c => c.StartTime)) child.Tween.Tween.Reset(root);
        var target = GetTarget(root);
        if (startPosition is { } position) target.LocalPosition = position;
        if (startRotation is { } angles) target.LocalAngles = angles;
        if (startScale is { } scale) target.LocalScale = scale;
        if (startOpacity is { } alpha && Opacity.Of(target.Object) is { } opacity) opacity.Value = alpha;
        EndAnimating();
    }

    /// <summary>Takes over what another play of the same movement has to put back.</summary>
    public void CopyStartValues(TweenData other)
    {
        startPosition = other.startPosition;
        startRotation = other.startRotation;
        startScale = other.startScale;
        startOpacity = other.startOpacity;
    }
}
