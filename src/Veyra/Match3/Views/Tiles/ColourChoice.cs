namespace Veyra.Match3;

/// <summary>Chooses a view's entry for a colour.</summary>
static class ColourChoice
{
    static readonly TileColour[] order = Enum.GetValues<TileColour>();

    /// <param name="entries">For red, green, blue, yellow, pink, purple, orange and wildcards.</param>
    /// <returns>The default if the value isn't a colour.</returns>
    public static T? Choose<T>(this TileColour colour, params ReadOnlySpan<T?> entries)
    {
        int at = Array.IndexOf(order, colour);
        return at >= 0 ? entries[at] : default;
    }
}
