namespace Veyra.Match3;

/// <summary>How rules choose pieces at random. The number and order of the random draws are part of the rules.</summary>
static class RandomOrder
{
    /// <summary>The items in random order, with one draw from the board's random stream for each, in their original order.</summary>
    public static List<T> InRandomOrder<T>(this IEnumerable<T> items, BoardState boardState)
    {
        var keyed = new List<(float Key, T Item)>();
        foreach (var item in items) keyed.Add((boardState.Random.Real(), item));
        return [.. keyed.OrderBy(entry => entry.Key).Select(entry => entry.Item)];
    }
}
