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
