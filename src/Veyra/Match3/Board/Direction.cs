namespace Veyra.Match3;

/// <summary>Sides of a square, in the order in which every loop over neighbours visits them. Down is the next row.</summary>
public enum Direction
{
    Up = 0,
    Down = 1,
    Left = 2,
    Right = 3,
}

/// <summary>Steps and opposites of the four directions. Loop over <see cref="Directions"/> to visit neighbours.</summary>
public static class DirectionUtils
{
    public static readonly Direction[] Directions = [Direction.Up, Direction.Down, Direction.Left, Direction.Right];

    /// <summary>One step on the board, whose rows are counted from the top.</summary>
    internal static readonly Int2 Up = new(0, -1), Down = new(0, 1), Left = new(-1, 0), Right = new(1, 0);

    public static readonly Int2[] DirectionVectors = [Up, Down, Left, Right];

    public static readonly Direction[] OppositeDirections = [Direction.Down, Direction.Up, Direction.Right, Direction.Left];

    public static Int2 GetDirectionVector(Direction direction) => DirectionVectors[(int)direction];

    public static Direction OppositeDirection(Direction direction) => OppositeDirections[(int)direction];

    public static Int2 AddDirection(Int2 origin, Direction direction) => origin + DirectionVectors[(int)direction];

    /// <summary>Fills in the three squares to which a tile may fall: straight on, then the two diagonals.</summary>
    public static void GetFallPositions(Int2 origin, Direction gravityDirection, Int2[] fallPositions)
    {
        if (fallPositions.Length < 3) throw new InvalidOperationException("_fallPositions must have a length of at least 3");
        if ((uint)gravityDirection > (uint)Direction.Right)
            throw new ArgumentOutOfRangeException(nameof(gravityDirection), gravityDirection, null);
        var straight = AddDirection(origin, gravityDirection);
        var across = gravityDirection is Direction.Up or Direction.Down ? Right : Down;
        fallPositions[0] = straight;
        fallPositions[1] = straight - across;
        fallPositions[2] = straight + across;
    }

    /// <summary>The anticlockwise angle, in degrees, by which to turn a picture that points down.</summary>
    public static float GetTurnFromDown(Direction direction) => direction switch
    {
        Direction.Up => 180,
        Direction.Left => 270,
        Direction.Right => 90,
        _ => 0,
    };
}

/// <summary>Sets of squares that several rules walk over.</summary>
public static class PositionUtilities
{
    /// <summary>
    /// The squares that a piece covers, from its own to the right and upwards: column by column, each from the bottom up.
    /// </summary>
    public static IEnumerable<Int2> GetCoveredSquares(Int2 position, Int2 size)
    {
        for (int right = 0; right < size.X; right++)
            for (int up = 0; up < size.Y; up++)
                yield return new Int2(position.X + right, position.Y - up);
    }

    /// <summary>The squares on a straight line, both ends included (Bresenham's algorithm).</summary>
    public static IEnumerable<Int2> GetPointsOnLine(Int2 start, Int2 end)
    {
        var across = end - start;
        int longest = Math.Abs(across.X), shortest = Math.Abs(across.Y);
        var diagonal = new Int2(Math.Sign(across.X), Math.Sign(across.Y));
        var straight = new Int2(diagonal.X, 0);
        if (longest <= shortest)
        {
            (longest, shortest) = (shortest, longest);
            straight = new Int2(0, diagonal.Y);
        }
        int remainder = longest / 2;
        var point = start;
        yield return point;
        for (int i = 1; i <= longest; i++)
        {
            remainder += shortest;
            if (remainder < longest) point += straight;
            else
            {
                remainder -= longest;
                point += diagonal;
            }
            yield return point;
        }
    }
}
