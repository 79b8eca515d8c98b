using System.Numerics;

namespace Engine;

/// <summary>Tweens for transforms. They end when the object is destroyed.</summary>
public static class TransformTweens
{
    public static Tween TweenLocalPosition(this Transform target, Vector3 end, float seconds) =>
        Tween.To(() => target.LocalPosition, value => target.LocalPosition = value, end, seconds).WithOwner(target.Object);

    public static Tween TweenPosition(this Transform target, Vector3 end, float seconds) =>
        Tween.To(() => target.Position, value => target.Position = value, end, seconds).WithOwner(target.Object);

    public static Tween TweenAnchoredPosition(this RectTransform target, Vector2 end, float seconds) =>
        Tween.To(() => target.AnchoredPosition, value => target.AnchoredPosition = value, end, seconds).WithOwner(target.Object);

    public static Tween TweenScale(this Transform target, Vector3 end, float seconds) =>
        Tween.To(() => target.LocalScale, value => target.LocalScale = value, end, seconds).WithOwner(target.Object);

    public static Tween TweenScale(this Transform target, float end, float seconds) => target.TweenScale(new Vector3(end), seconds);

    /// <summary>Rotates the shortest way, in degrees.</summary>
    public static Tween TweenLocalAngles(this Transform target, Vector3 end, float seconds) =>
        Tween.Turn(() => target.LocalAngles, value => target.LocalAngles = value, end, seconds).WithOwner(target.Object);

    /// <summary>Rotates the shortest way in world space, in degrees.</summary>
    public static Tween TweenAngles(this Transform target, Vector3 end, float seconds) =>
        Tween.Turn(() => target.Angles, value => target.Angles = value, end, seconds).WithOwner(target.Object);

    public static Tween PunchScale(this Transform target, Vector3 push, float seconds, int vibrato = 10, float elasticity = 1) =>
        Tween.Punch(() => target.LocalScale, value => target.LocalScale = value, push, seconds, vibrato, elasticity)
            .WithOwner(target.Object);

    /// <summary>Swings back and forth around its pivot, and comes to rest.</summary>
    public static Tween PunchRotation(this Transform target, float degrees, float seconds, int vibrato = 10) =>
        Tween.Punch(() => target.LocalAngles, value => target.LocalAngles = value, new Vector3(0, 0, degrees), seconds, vibrato)
            .WithOwner(target.Object);

    public static Tween PunchLocalPosition(this Transform target, Vector3 push, float seconds, int vibrato = 10, float elasticity = 1) =>
        Tween.Punch(() => target.LocalPosition, value => target.LocalPosition = value, push, seconds, vibrato,
            elasticity).WithOwner(target.Object);
}
