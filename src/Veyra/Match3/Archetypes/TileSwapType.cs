namespace Veyra.Match3;

/// <summary>How a kind of tile takes part in the player's swaps.</summary>
public enum TileSwapType
{
    /// <summary>Never swapped.</summary>
    Fixed = 0,

    /// <summary>A swap with it stands without a match.</summary>
    SwapAlways = 1,

    /// <summary>A swap with it stands only if it makes a match.</summary>
    SwapMatch = 2,
}
