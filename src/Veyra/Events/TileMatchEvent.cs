using Veyra.Match3;

namespace Veyra.Events;

/// <summary>A match has been resolved on the board in play.</summary>
public struct TileMatchEvent
{
    /// <summary>Matches since the board last came to rest, this one included.</summary>
    public int CurrentMatchStreak;

    public TileColour TileColour;

    public int TileCount;

    /// <summary>The match's own tiles, not a copy.</summary>
    public Tile[] Tiles;
}
