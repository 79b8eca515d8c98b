namespace Veyra.Match3;

/// <summary>Sets of squares that several rules walk over.</summary>
public static class PositionUtilities
{
    /// <summary>The squares that a piece covers: to the right of its own and upwards, column by column, each from the lowest up.</summary>
    public static IEnumerable<Int2> GetCoveredSquares(Int2 _position, Int2 _size)
    {
        for (int right = 0; right < _size.X; right++)
            for (int up = 0; up < _size.Y; up++)
                yield return new Int2(_position.X + right, _position.Y - up);
    }

    /// <summary>The squares on a straight line, both ends included (Bresenham's walk).</summary>
    public static IEnumerable<Int2> GetPointsOnLine(Int2 _start, Int2 _end)
    {
        var across = _end - _start;
        int longest = Math.Abs(across.X), shortest = Math.Abs(across.Y);
        var diagonal = new Int2(Math.Sign(across.X), Math.Sign(across.Y));
        var straight = new Int2(diagonal.X, 0);
        if (longest <= shortest)
        {
            (longest, shortest) = (shortest, longest);
            straight = new Int2(0, diagonal.Y);
        }
        int remainder = longest / 2;
        var point = _start;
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
