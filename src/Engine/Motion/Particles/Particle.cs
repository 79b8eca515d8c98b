using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>A live particle. Code that reads a system's particles may change them in place.</summary>
public struct Particle
{
    /// <summary>In the system's space: world or local.</summary>
    public Vector3 Position;

    /// <summary>In units per second.</summary>
    public Vector3 Velocity;

    public float StartLifetime, RemainingLifetime;

    /// <summary>The length of the longer side, before any change over its life.</summary>
    public float Size;

    /// <summary>In degrees counter-clockwise, and in degrees per second.</summary>
    public float Rotation, Spin;

    public Color Color;

    /// <summary>The index of the picture that it shows first.</summary>
    public int Frame;

    /// <summary>From 0 at its birth to 1 at its end.</summary>
    public readonly float Age => StartLifetime > 0 ? Math.Clamp(1 - RemainingLifetime / StartLifetime, 0, 1) : 1;
}

/// <summary>A range from which random numbers are drawn. Content writes "1 2.5", or "1" for a constant.</summary>
public readonly record struct NumberRange(float Min, float Max)
{
    /// <summary>A random number within the range, ends included.</summary>
    public float Draw() => Min == Max ? Min : Chance.Range(Min, Max);

    public static implicit operator NumberRange(float value) => new(value, value);

    /// <exception cref="FormatException">The text isn't one or two numbers.</exception>
    public static NumberRange Parse(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length is 0 or > 2) throw new FormatException("A range is one number or two.");
        var ends = Array.ConvertAll(words, word => float.Parse(word, NumberStyles.Float, CultureInfo.InvariantCulture));
        return new(ends[0], ends[^1]);
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Min} {Max}");
}
