namespace Engine;

/// <summary>The curves behind <see cref="Ease"/>: progress in, eased progress out, both 0 at the start and 1 at the end.</summary>
public static class Eases
{
    const float HalfTurn = MathF.PI, FullTurn = MathF.PI * 2;

    /// <summary>How far the back curves overshoot: by 10 percent of the distance.</summary>
    const float Overshoot = 1.70158f, InOutOvershoot = Overshoot * 1.525f;

    const float ElasticPeriod = 0.3f, InOutElasticPeriod = 0.45f;

    /// <exception cref="ArgumentOutOfRangeException">The ease needs a curve or function of its own, or is invalid.</exception>
    public static float Apply(Ease ease, float t) => ease switch
    {
        Ease.Linear => t,
        Ease.InSine => 1 - MathF.Cos(t * HalfTurn / 2),
        Ease.OutSine => MathF.Sin(t * HalfTurn / 2),
        Ease.InOutSine => -0.5f * (MathF.Cos(HalfTurn * t) - 1),
        Ease.InQuad => t * t,
        Ease.Unset or Ease.OutQuad => -t * (t - 2),
        Ease.InOutQuad => t < 0.5f ? 2 * t * t : -0.5f * ((2 * t - 1) * (2 * t - 3) - 1),
        Ease.InCubic => t * t * t,
        Ease.OutCubic => Cube(t - 1) + 1,
        Ease.InOutCubic => t < 0.5f ? 0.5f * Cube(2 * t) : 0.5f * (Cube(2 * t - 2) + 2),
        Ease.InQuart => Fourth(t),
        Ease.OutQuart => -(Fourth(t - 1) - 1),
        Ease.InOutQuart => t < 0.5f ? 0.5f * Fourth(2 * t) : -0.5f * (Fourth(2 * t - 2) - 2),
        Ease.InQuint => Fourth(t) * t,
        Ease.OutQuint => Fourth(t - 1) * (t - 1) + 1,
        Ease.InOutQuint => t < 0.5f ? 0.5f * Fourth(2 * t) * 2 * t : 0.5f * (Fourth(2 * t - 2) * (2 * t - 2) + 2),
        Ease.InExpo => MathF.Pow(2, 10 * (t - 1)),
        Ease.OutExpo => 1 - MathF.Pow(2, -10 * t),
        Ease.InOutExpo => t < 0.5f ? 0.5f * MathF.Pow(2, 10 * (2 * t - 1)) : 0.5f * (2 - MathF.Pow(2, -10 * (2 * t - 1))),
        Ease.InCirc => -(MathF.Sqrt(1 - t * t) - 1),
        Ease.OutCirc => MathF.Sqrt(1 - (t - 1) * (t - 1)),
        Ease.InOutCirc => t < 0.5f ? -0.5f * (MathF.Sqrt(1 - 4 * t * t) - 1) : 0.5f * (MathF.Sqrt(1 - (2 * t - 2) * (2 * t - 2)) + 1),
        Ease.InElastic => t is 0 or 1 ? t : -MathF.Pow(2, 10 * (t - 1)) * Swing(t - 1, ElasticPeriod),
        Ease.OutElastic => t is 0 or 1 ? t : MathF.Pow(2, -10 * t) * Swing(t, ElasticPeriod) + 1,
        Ease.InOutElastic => t is 0 or 1 ? t
            : t < 0.5f ? -0.5f * MathF.Pow(2, 10 * (2 * t - 1)) * Swing(2 * t - 1, InOutElasticPeriod)
            : 0.5f * MathF.Pow(2, -10 * (2 * t - 1)) * Swing(2 * t - 1, InOutElasticPeriod) + 1,
        Ease.InBack => t * t * ((Overshoot + 1) * t - Overshoot),
        Ease.OutBack => (t - 1) * (t - 1) * ((Overshoot + 1) * (t - 1) + Overshoot) + 1,
        Ease.InOutBack => t < 0.5f
            ? 2 * t * t * ((InOutOvershoot + 1) * 2 * t - InOutOvershoot)
            : 0.5f * ((2 * t - 2) * (2 * t - 2) * ((InOutOvershoot + 1) * (2 * t - 2) + InOutOvershoot) + 2),
        Ease.InBounce => 1 - Bounce(1 - t),
        Ease.OutBounce => Bounce(t),
        Ease.InOutBounce => t < 0.5f ? 0.5f * (1 - Bounce(1 - 2 * t)) : 0.5f * Bounce(2 * t - 1) + 0.5f,
        Ease.Snap => t > 0.5f ? 1 : 0,
        _ => throw new ArgumentOutOfRangeException(nameof(ease), ease, $"{ease} has no curve of its own; give the tween a curve instead."),
    };

    static float Cube(float t) => t * t * t;

    static float Fourth(float t) => t * t * t * t;

    /// <summary>The oscillation of a spring, a quarter period late, so that it starts at rest.</summary>
    static float Swing(float t, float period) => MathF.Sin((t - period / 4) * FullTurn / period);

    /// <summary>A ball that falls and bounces three times, each bounce a parabola.</summary>
    static float Bounce(float t)
    {
        const float steepness = 7.5625f, part = 1 / 2.75f;
        if (t < part) return steepness * t * t;
        if (t < 2 * part) return steepness * (t - 1.5f * part) * (t - 1.5f * part) + 0.75f;
        if (t < 2.5f * part) return steepness * (t - 2.25f * part) * (t - 2.25f * part) + 0.9375f;
        return steepness * (t - 2.625f * part) * (t - 2.625f * part) + 0.984375f;
    }
}

/// <summary>How a movement speeds up and slows down. Content stores the numbers, so they must never change.</summary>
public enum Ease
{
    /// <summary>Not set: tweens use their default, <see cref="OutQuad"/>.</summary>
    Unset = 0,
    Linear = 1,
    InSine = 2, OutSine = 3, InOutSine = 4,
    InQuad = 5, OutQuad = 6, InOutQuad = 7,
    InCubic = 8, OutCubic = 9, InOutCubic = 10,
    InQuart = 11, OutQuart = 12, InOutQuart = 13,
    InQuint = 14, OutQuint = 15, InOutQuint = 16,
    InExpo = 17, OutExpo = 18, InOutExpo = 19,
    InCirc = 20, OutCirc = 21, InOutCirc = 22,
    InElastic = 23, OutElastic = 24, InOutElastic = 25,
    InBack = 26, OutBack = 27, InOutBack = 28,
    InBounce = 29, OutBounce = 30, InOutBounce = 31,

    /// <summary>Stays at the start for the first half, then jumps to the end.</summary>
    Snap = 36,

    /// <summary>Follows an authored <see cref="Engine.AnimationCurve"/>.</summary>
    AnimationCurve = 37,

    /// <summary>Follows a function that code supplies.</summary>
    Custom = 38,
}
