namespace Veyra.Match3;

/// <summary>Sides of a square, in the order in which every loop over neighbours visits them. Down is the next row.</summary>
public enum Direction
{
    Up = 0,
    Down = 1,
    Left = 2,
    Right = 3,
}
