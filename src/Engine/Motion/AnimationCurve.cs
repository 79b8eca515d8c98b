using System.Globalization;

namespace Engine;

/// <summary>
/// A smooth curve through keys; outside them it keeps its first or last value. It is immutable, so copies may share it. Content separates
/// keys with semicolons, each "time value", or with slopes "time value in out": <c>0 1 1 1; 0.1 1.2; 1 1 -0.5 -0.5</c>.
/// </summary>
public sealed class AnimationCurve
{
    readonly CurveKey[] keys;

    public AnimationCurve(params ReadOnlySpan<CurveKey> keys)
    {
        this.keys = keys.ToArray();
        Array.Sort(this.keys, static (a, b) => a.Time.CompareTo(b.Time));
    }

    public static AnimationCurve Linear(float startTime, float startValue, float endTime, float endValue)
    {
        float slope = endTime > startTime ? (endValue - startValue) / (endTime - startTime) : 0;
        return new(new CurveKey(startTime, startValue, slope, slope), new CurveKey(endTime, endValue, slope, slope));
    }

    public ReadOnlySpan<CurveKey> Keys => keys;

    /// <summary>The time of the last key; 0 without keys.</summary>
    public float EndTime => keys.Length > 0 ? keys[^1].Time : 0;

    public float Evaluate(float time)
    {
        if (keys.Length == 0) return 0;
        if (!(time > keys[0].Time)) return keys[0].Value;
        for (int i = 1; i < keys.Length; i++)
            if (time < keys[i].Time) return Between(keys[i - 1], keys[i], time);
        return keys[^1].Value;
    }

    /// <summary>A cubic Hermite curve with the slopes of both keys.</summary>
    static float Between(in CurveKey from, in CurveKey to, float time)
    {
        if (!float.IsFinite(from.OutTangent) || !float.IsFinite(to.InTangent)) return from.Value;
        float length = to.Time - from.Time, t = (time - from.Time) / length, t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * from.Value + (t3 - 2 * t2 + t) * length * from.OutTangent
            + (3 * t2 - 2 * t3) * to.Value + (t3 - t2) * length * to.InTangent;
    }

    /// <exception cref="FormatException">A key doesn't have two or four numbers.</exception>
    public static AnimationCurve Parse(string text)
    {
        var keys = new List<CurveKey>();
        foreach (var part in text.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var words = part.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            var numbers = new float[4];
            bool isRead = words.Length is 2 or 4;
            for (int i = 0; isRead && i < words.Length; i++)
                isRead = float.TryParse(words[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i]);
            if (!isRead)
                throw new FormatException(
                    $"\"{part}\" isn't a key of a curve: write \"time value\" or \"time value slope-before slope-after\".");
            keys.Add(new(numbers[0], numbers[1], numbers[2], numbers[3]));
        }
        return new([.. keys]);
    }

    public override string ToString() => string.Join("; ", keys.Select(static k => k.InTangent == 0 && k.OutTangent == 0
        ? string.Create(CultureInfo.InvariantCulture, $"{k.Time} {k.Value}")
        : string.Create(CultureInfo.InvariantCulture, $"{k.Time} {k.Value} {k.InTangent} {k.OutTangent}")));
}

/// <summary>A point on a curve, with the slopes before and after it. An infinite slope makes a step.</summary>
public readonly record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0);
