namespace Veyra.Match3;

/// <summary>What a tile is doing. The board rests only while all of its tiles do.</summary>
public enum TileState
{
    AtRest = 0,
    Falling = 1,
    /// <summary>Leaves the board as soon as its view has shown it.</summary>
    Matched = 2,
    /// <summary>The same, and not before the next tick.</summary>
    Destroyed = 3,
    /// <summary>A bomb that is going off, or what a rainbow bomb has chosen. Others leave it alone until that has ended.</summary>
    Exploding = 4,
}
