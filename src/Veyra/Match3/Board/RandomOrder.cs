namespace Veyra.Match3;

/// <summary>How rules choose among pieces by chance. The number and the order of draws are part of the rules.</summary>
static class RandomOrder
{
    /// <summary>
    /// The same things in an order of chance: one draw from the board's stream for each, in the order in which they come.
    /// </summary>
    public static List<T> InRandomOrder<T>(this IEnumerable<T> items, BoardState boardState)
    {
        var keyed = new List<(float Key, T Item)>();
        foreach (var item in items) keyed.Add((boardState.Random.Real(), item));
        return [.. keyed.OrderBy(entry => entry.Key).Select(entry => entry.Item)];
    }
}
