namespace Veyra.Match3;

public static class TileColourUtils
{
    /// <summary>The seven colours that gems have. Random draws pick by index, so the order is part of the rules.</summary>
    public static readonly TileColour[] AllColours =
    [
        TileColour.Red, TileColour.Blue, TileColour.Green, TileColour.Orange, TileColour.Pink, TileColour.Purple, TileColour.Yellow,
    ];
}
