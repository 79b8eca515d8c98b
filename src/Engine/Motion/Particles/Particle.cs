using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>One live particle. Whoever reads a system's particles may change them in place.</summary>
public struct Particle
{
    /// <summary>In the system's space: the world's or its object's own.</summary>
    public Vector3 Position;

    /// <summary>Units a second.</summary>
    public Vector3 Velocity;

    public float StartLifetime, RemainingLifetime;

    /// <summary>Length of the longer side, before any change over life.</summary>
    public float Size;

    /// <summary>Degrees counter-clockwise, and how many more each second.</summary>
    public float Rotation, Spin;

    public Color Color;

    /// <summary>Which of the system's pictures it shows first.</summary>
    public int Frame;

    /// <summary>From 0 at its birth to 1 at its end.</summary>
    public readonly float Age => StartLifetime > 0 ? Math.Clamp(1 - RemainingLifetime / StartLifetime, 0, 1) : 1;
}

/// <summary>Two ends between which a number is drawn. Content writes "1 2.5", or "1" where it never varies.</summary>
public readonly record struct NumberRange(float Min, float Max)
{
    /// <summary>A number between both, ends included.</summary>
    public float Draw() => Min == Max ? Min : Chance.Range(Min, Max);

    public static implicit operator NumberRange(float value) => new(value, value);

    /// <exception cref="FormatException">It is neither one number nor two.</exception>
    public static NumberRange Parse(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length is 0 or > 2) throw new FormatException("A range is one number or two.");
        var ends = Array.ConvertAll(words, word => float.Parse(word, NumberStyles.Float, CultureInfo.InvariantCulture));
        return new(ends[0], ends[^1]);
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Min} {Max}");
}
