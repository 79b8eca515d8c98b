namespace Veyra.Match3;

/// <summary>What a tile can't do, or what can't be done to it, while something is on its way to it.</summary>
[Flags]
public enum TileHold
{
    /// <summary>Neither falls nor is swapped.</summary>
    Frozen = 1,

    /// <summary>Takes no damage.</summary>
    Invincible = 2,

    /// <summary>Joins no match.</summary>
    Unmatchable = 4,
}
