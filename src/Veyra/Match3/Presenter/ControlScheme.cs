namespace Veyra.Match3;

/// <summary>How the player moves tiles.</summary>
public enum ControlScheme
{
    /// <summary>Pull a tile into the square beside it.</summary>
    Swipe = 0,

    /// <summary>Tap a tile, then one beside it.</summary>
    Tap = 1,
}
