namespace Veyra.Match3;

/// <summary>The colour of a gem. The numbers are stored in levels.</summary>
public enum TileColour
{
    Red = 0,
    Green = 1,
    Blue = 2,
    Yellow = 3,
    Pink = 4,
    Purple = 5,
    Orange = 6,
    Wildcard = 99,
}

public static class TileColourUtils
{
    /// <summary>The seven colours that gems have. Random draws pick by index, so the order is part of the rules.</summary>
    public static readonly TileColour[] AllColours =
    [
        TileColour.Red, TileColour.Blue, TileColour.Green, TileColour.Orange, TileColour.Pink, TileColour.Purple, TileColour.Yellow,
    ];
}
