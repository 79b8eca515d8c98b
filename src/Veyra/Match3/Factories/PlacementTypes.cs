using System.Globalization;

namespace Veyra.Match3;

/// <summary>The types of the placement values that a kind takes, in their order. It reads no others.</summary>
sealed class PlacementTypes(params Type[] types)
{
    readonly Type[] types = types;

    public T Read<T>(BaseArchetype kind, int index, string text) =>
        (uint)index < (uint)types.Length && types[index] == typeof(T)
            ? (T)Parse(kind, index, text)
            : throw new ArgumentException($"Parameter index was out of bounds or an invalid type was used ({typeof(T).Name} specified for parameter #{index}) for tile archetype '{kind.Name}'");

    /// <summary>What is wrong with a value that a factory's level gives, or null.</summary>
    public string? FindFault(TileFactory factory, int index, string text)
    {
        if ((uint)index >= (uint)types.Length) return $"Invalid parameter ID '{index}' for factory '{factory.Name}'";
        try
        {
            Parse((BaseArchetype)factory.TileArchetype, index, text);
            return null;
        }
        catch (Exception fault) { return fault.Message; }
    }

    object Parse(BaseArchetype kind, int index, string text)
    {
        var type = types[index];
        if (type == typeof(TileColour) && Enum.TryParse<TileColour>(text, out var colour)) return colour;
        if (type == typeof(int) && int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number)) return number;
        if (type == typeof(bool) && bool.TryParse(text, out bool truth)) return truth;
        string typeName = type == typeof(int) ? $"'{type.Name}'" : type.Name;
        throw new FormatException($"Could not parse '{text}' to type {typeName} for tile archetype '{kind.Name}' parameter {index}");
    }
}
