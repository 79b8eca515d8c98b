namespace Engine;

/// <summary>
/// Finds things by name. Each has one or more names, in which "*" stands for any text. An exact name wins, then the first pattern
/// that matches. Results are cached.
/// </summary>
sealed class NamePatterns<T> where T : class
{
    readonly Dictionary<string, T?> exact = [];
    readonly List<(string Pattern, T Value)> patterns = [];

    /// <param name="names">Separated by spaces.</param>
    public void Add(string names, T value)
    {
        foreach (string name in names.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (name.Contains('*')) patterns.Add((name, value));
            else exact.TryAdd(name, value);
    }

    public T? Find(string name) => exact.TryGetValue(name, out var found) ? found : exact[name] = FindByPattern(name);

    /// <summary>Separate from <see cref="Find"/>, which would otherwise allocate the closure for known names as well.</summary>
    T? FindByPattern(string name) => patterns.Find(p => Fits(name, p.Pattern)).Value;

    static bool Fits(string name, string pattern)
    {
        string[] pieces = pattern.Split('*');
        if (!name.StartsWith(pieces[0], StringComparison.Ordinal)) return false;
        int at = pieces[0].Length;
        for (int i = 1; i < pieces.Length - 1; i++)
        {
            int next = name.IndexOf(pieces[i], at, StringComparison.Ordinal);
            if (next < 0) return false;
            at = next + pieces[i].Length;
        }
        return name.Length - at >= pieces[^1].Length && name.EndsWith(pieces[^1], StringComparison.Ordinal);
    }
}
