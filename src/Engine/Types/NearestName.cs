namespace Engine;

/// <summary>Finds what somebody probably meant, for error messages.</summary>
public static class NearestName
{
    /// <summary>" Did you mean …?" with the closest candidate, or an empty string if none is close.</summary>
    public static string Suggest(string name, IEnumerable<string> candidates)
    {
        var best = candidates.Distinct().Select(c => (Name: c, Distance: Distance(name, c))).OrderBy(c => c.Distance).FirstOrDefault();
        return best.Name != null && best.Distance <= Math.Max(2, name.Length / 3) ? $" Did you mean {best.Name}?" : "";
    }

    /// <summary>The Levenshtein distance, ignoring case.</summary>
    static int Distance(string from, string to)
    {
        var row = new int[to.Length + 1];
        for (int j = 0; j <= to.Length; j++) row[j] = j;
        for (int i = 1; i <= from.Length; i++)
        {
            int diagonal = row[0];
            row[0] = i;
            for (int j = 1; j <= to.Length; j++)
            {
                int change = diagonal + (char.ToLowerInvariant(from[i - 1]) == char.ToLowerInvariant(to[j - 1]) ? 0 : 1);
                diagonal = row[j];
                row[j] = Math.Min(change, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[to.Length];
    }
}
