using System.Globalization;

namespace Veyra.Match3;

/// <summary>The parameters that a level gives a piece besides its kind, such as a colour or a count.</summary>
static class PlacementParameters
{
    /// <summary>One value for each parameter that the factory declares. Missing and unknown values become the first possible one.</summary>
    public static string[] Read(BaseFactory? factory, string? text)
    {
        if (factory is null || factory.Parameters.Count == 0) return [];
        string[] given = string.IsNullOrEmpty(text) ? [] : text.Split('/');
        var parameters = new string[factory.Parameters.Count];
        for (int i = 0; i < parameters.Length; i++)
        {
            string value = i < given.Length ? given[i] : "";
            var possible = factory.Parameters[i].possibleValues;
            parameters[i] = possible.Count == 0 || possible.Contains(value) ? value : possible[0];
        }
        return parameters;
    }

    /// <summary>One value of a level entry, which separates them by "/".</summary>
    public static string At(string? parameters, int index, BaseFactory? factory)
    {
        string[] values = string.IsNullOrEmpty(parameters) ? [] : parameters.Split('/');
        return (uint)index < (uint)values.Length
            ? values[index]
            : throw new ArgumentOutOfRangeException(nameof(index), $"Parameter index is out of bounds for tile {factory}");
    }

    public static int FoldInto(int hash, string[] parameters)
    {
        hash = hash * 31 + parameters.Length;
        foreach (string parameter in parameters) hash = hash * 31 + TextHash.Of(parameter);
        return hash;
    }
}

/// <summary>The types of a kind's placement values, in order. No others can be read.</summary>
sealed class PlacementTypes(params Type[] types)
{
    readonly Type[] types = types;

    public T Read<T>(BaseArchetype kind, int index, string text) =>
        (uint)index < (uint)types.Length && types[index] == typeof(T)
            ? (T)Parse(kind, index, text)
            : throw new ArgumentException($"Parameter index was out of bounds or an invalid type was used ({typeof(T).Name} specified for "
                + $"parameter #{index}) for tile archetype '{kind.Name}'");

    /// <summary>What is wrong with a value, or null.</summary>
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
