namespace Veyra.Match3;

/// <summary>Picks what a view has for a colour out of one entry for each.</summary>
static class ColourChoice
{
    static readonly TileColour[] order = Enum.GetValues<TileColour>();

    /// <param name="entries">For red, green, blue, yellow, pink, purple, orange and wildcards.</param>
    /// <returns>The default for a value that is no colour.</returns>
    public static T? Choose<T>(this TileColour colour, params ReadOnlySpan<T?> entries)
    {
        int at = Array.IndexOf(order, colour);
        return at >= 0 ? entries[at] : default;
    }
}
