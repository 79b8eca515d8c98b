using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Engine;

/// <summary>
/// Parses values as content writes them, the same way everywhere: numbers with a decimal point, true and false, names of enum members
/// (several with commas), "1 2.5" for vectors and other groups of numbers, colours as #RRGGBB[AA], times as seconds or hh:mm:ss, classes by
/// name, and anything else that has a static <c>Parse</c>.
/// </summary>
public static class TextValue
{
    static readonly ConcurrentDictionary<Type, Func<string, object?>?> readers = new();

    public static bool CanParse(Type type) => Reader(type) != null;

    /// <exception cref="ContentException">The text doesn't fit the type.</exception>
    public static object? Parse(string text, Type type)
    {
        if (type == typeof(string) || type == typeof(object)) return text;
        if (Nullable.GetUnderlyingType(type) is { } inner) return text.Length == 0 ? null : Parse(text, inner);
        var read = Reader(type) ?? throw new ContentException($"A {type.Name} can't be written as the text \"{text}\".");
        try { return read(text.Trim()); }
        catch (Exception error) when (error is FormatException or OverflowException or ArgumentException)
        {
            throw new ContentException($"\"{text}\" isn't a valid {Describe(type)}.", cause: error);
        }
    }

    static Func<string, object?>? Reader(Type type) => readers.GetOrAdd(type, static t => FindReader(t));

    static Func<string, object?>? FindReader(Type type)
    {
        var culture = CultureInfo.InvariantCulture;
        if (type == typeof(string) || type == typeof(object)) return text => text;
        if (type == typeof(bool)) return text => bool.Parse(text);
        if (type == typeof(char)) return text => char.Parse(text);
        if (type == typeof(float)) return text => float.Parse(text, NumberStyles.Float, culture);
        if (type == typeof(double)) return text => double.Parse(text, NumberStyles.Float, culture);
        if (type == typeof(decimal)) return text => decimal.Parse(text, NumberStyles.Float, culture);
        if (type.IsEnum) return text => ParseEnum(type, text);
        if (type.IsPrimitive) return text => Convert.ChangeType(text, type, culture);
        if (type == typeof(TimeSpan))
            return text =>
                double.TryParse(text, NumberStyles.Float, culture, out double seconds)
                    ? TimeSpan.FromSeconds(seconds)
                    : TimeSpan.Parse(text, culture);
        if (type == typeof(DateTime))
            return text => DateTime.Parse(text, culture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal);
        if (type == typeof(Type)) return text => TypeCatalogue.Find(text, typeof(object));
        if (type == typeof(Vector2)) return text => Numbers(text, 2) is var n ? new Vector2(n[0], n[1]) : default;
        if (type == typeof(Vector3))
            return text => Numbers(text, 2, 3) is var n ? new Vector3(n[0], n[1], n.Length > 2 ? n[2] : 0) : default;
        if (type == typeof(Vector4)) return text => Numbers(text, 4) is var n ? new Vector4(n[0], n[1], n[2], n[3]) : default;
        if (type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string)]) is { } parse && parse.ReturnType == type)
            return text => parse.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [text], culture);
        if (type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string), typeof(IFormatProvider)]) is { } localised
            && localised.ReturnType == type)
            return text => localised.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [text, culture], culture);
        return GroupReader(type);
    }

    /// <summary>Small structs of numbers, such as rectangles, are written in the order of their constructor's parameters.</summary>
    static Func<string, object?>? GroupReader(Type type)
    {
        if (!type.IsValueType) return null;
        foreach (var constructor in type.GetConstructors())
        {
            var parameters = constructor.GetParameters();
            if (parameters.Length == 0 || parameters.Any(p => p.ParameterType != typeof(float) && p.ParameterType != typeof(int))) continue;
            return text =>
            {
                var parts = Split(text);
                if (parts.Length != parameters.Length)
                    throw new ContentException(
                        $"\"{text}\" isn't a valid {Describe(type)}: write {string.Join(" ", parameters.Select(p => p.Name))}.");
                return constructor.Invoke([.. parts.Select((part, i) => Parse(part, parameters[i].ParameterType))]);
            };
        }
        return null;
    }

    static object ParseEnum(Type type, string text)
    {
        if (Enum.TryParse(type, text, ignoreCase: true, out var value)
            && (Enum.IsDefined(type, value) || type.IsDefined(typeof(FlagsAttribute))))
            return value;
        throw new ContentException($"There is no {type.Name} called {text}.{NearestName.Suggest(text, Enum.GetNames(type))}");
    }

    static float[] Numbers(string text, int least, int most = 0)
    {
        var parts = Split(text);
        if (parts.Length < least || parts.Length > Math.Max(least, most)) throw new FormatException();
        return [.. parts.Select(part => float.Parse(part, NumberStyles.Float, CultureInfo.InvariantCulture))];
    }

    static string[] Split(string text) => text.Split([' ', ',', '\t', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries);

    static string Describe(Type type)
    {
        if (type == typeof(bool)) return "switch: write true or false";
        if (type == typeof(float) || type == typeof(double) || type == typeof(decimal)) return "number";
        if (type.IsPrimitive) return "whole number in range";
        if (type == typeof(TimeSpan)) return "time: write seconds or hh:mm:ss";
        if (type == typeof(DateTime)) return "date: write 2026-01-31 or 2026-01-31T18:00:00Z";
        if (type == typeof(Vector2)) return "pair of numbers: write them like 1 2.5";
        return type == typeof(Vector3) ? "position: write two or three numbers, such as 1 2.5 0" : type.Name;
    }
}
