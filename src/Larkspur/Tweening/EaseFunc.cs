using Engine;

namespace Larkspur.Tweening;

/// <summary>
/// The easing curves as plain functions of the progress. Three of them (<see cref="OutElastic"/>, <see cref="InOutElastic"/>,
/// <see cref="InOutBack"/>) jump where the engine's curves are smooth; animations are timed to them, so they must stay as they are.
/// </summary>
public static class EaseFunc
{
    const float FullTurn = 6.2831855f;

    public static float Snap(float t) => Eases.Apply(Ease.Snap, t);
    public static float InSine(float t) => Eases.Apply(Ease.InSine, t);
    public static float OutSine(float t) => Eases.Apply(Ease.OutSine, t);
    public static float InOutSine(float t) => Eases.Apply(Ease.InOutSine, t);
    public static float InQuad(float t) => Eases.Apply(Ease.InQuad, t);
    public static float OutQuad(float t) => Eases.Apply(Ease.OutQuad, t);
    public static float InOutQuad(float t) => Eases.Apply(Ease.InOutQuad, t);
    public static float InCubic(float t) => Eases.Apply(Ease.InCubic, t);
    public static float OutCubic(float t) => Eases.Apply(Ease.OutCubic, t);
    public static float InOutCubic(float t) => Eases.Apply(Ease.InOutCubic, t);
    public static float InQuart(float t) => Eases.Apply(Ease.InQuart, t);
    public static float OutQuart(float t) => Eases.Apply(Ease.OutQuart, t);
    public static float InOutQuart(float t) => Eases.Apply(Ease.InOutQuart, t);
    public static float InQuint(float t) => Eases.Apply(Ease.InQuint, t);
    public static float OutQuint(float t) => Eases.Apply(Ease.OutQuint, t);
    public static float InOutQuint(float t) => Eases.Apply(Ease.InOutQuint, t);
    public static float InExpo(float t) => Eases.Apply(Ease.InExpo, t);
    public static float OutExpo(float t) => Eases.Apply(Ease.OutExpo, t);
    public static float InOutExpo(float t) => Eases.Apply(Ease.InOutExpo, t);
    public static float InCirc(float t) => Eases.Apply(Ease.InCirc, t);
    public static float OutCirc(float t) => Eases.Apply(Ease.OutCirc, t);
    public static float InOutCirc(float t) => Eases.Apply(Ease.InOutCirc, t);
    public static float InElastic(float t) => Eases.Apply(Ease.InElastic, t);

    public static float OutElastic(float t) => t is 0 or 1 ? t : MathF.Pow(2, -10 * t) * MathF.Sin((t - 1) * FullTurn / 0.3f) + 1;

    public static float InOutElastic(float t)
    {
        if (t is 0 or 1) return t;
        float v = 2 * t - 1, swing = MathF.Sin((v - 1) * FullTurn / 0.45f);
        return v < 0 ? -0.5f * MathF.Pow(2, 10 * v) * swing : 0.5f * MathF.Pow(2, -10 * v) * swing + 1;
    }

    public static float InBack(float t) => Eases.Apply(Ease.InBack, t);
    public static float OutBack(float t) => Eases.Apply(Ease.OutBack, t);

    public static float InOutBack(float t) => t < 0.5f ? 2 * t * t * (3.5949094f * 2 * t - 2) : Eases.Apply(Ease.InOutBack, t);

    public static float InBounce(float t) => Eases.Apply(Ease.InBounce, t);
    public static float OutBounce(float t) => Eases.Apply(Ease.OutBounce, t);
    public static float InOutBounce(float t) => Eases.Apply(Ease.InOutBounce, t);

    /// <summary>Applies an easing curve.</summary>
    /// <exception cref="InvalidOperationException">There is no function for this curve.</exception>
    public static float Apply(Ease ease, float t) => ease switch
    {
        Ease.Unset => t,
        Ease.OutElastic => OutElastic(t),
        Ease.InOutElastic => InOutElastic(t),
        Ease.InOutBack => InOutBack(t),
        (>= Ease.Linear and <= Ease.InOutBounce) or Ease.Snap => Eases.Apply(ease, t),
        _ => throw new InvalidOperationException($"Invalid easing enum: {ease}"),
    };
}

public delegate float EaseDelegate(float progress);
