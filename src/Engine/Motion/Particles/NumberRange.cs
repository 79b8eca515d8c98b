using System.Globalization;

namespace Engine;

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
