namespace Veyra.Match3;

/// <summary>The texts that a level gives a piece beside its kind, such as its colour or its count.</summary>
static class PlacementParameters
{
    /// <summary>
    /// One text for each parameter that the factory declares. A missing text, and one that the factory doesn't know, becomes
    /// the first that it does.
    /// </summary>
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

    /// <summary>One value of a level entry, which writes them with "/" between them.</summary>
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
