namespace Engine;

/// <summary>
/// A state-variable filter by the trapezoidal rule (V. Zavalishin, The Art of VA Filter Design, chapter 4): it stays stable
/// while its cutoff moves.
/// </summary>
struct TwoPoleFilter(FilterKind kind, float resonance)
{
    readonly float damping = 1 / Math.Max(resonance, 0.1f);
    float a1, a2, a3, first, second;

    public void Tune(float cutoff)
    {
        float g = MathF.Tan(MathF.PI * Math.Clamp(cutoff, 10, StereoBuffer.Rate * 0.49f) / StereoBuffer.Rate);
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }

    public float Next(float input)
    {
        float v3 = input - second;
        float band = a1 * first + a2 * v3, low = second + a2 * first + a3 * v3;
        first = 2 * band - first;
        second = 2 * low - second;
        return kind switch
        {
            FilterKind.Low => low,
            FilterKind.Band => damping * band,          // the centre stays as loud as it was
            _ => input - damping * band - low,
        };
    }
}
