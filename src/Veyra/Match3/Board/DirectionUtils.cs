namespace Veyra.Match3;

/// <summary>Steps and opposites of the four directions. Whoever walks over neighbours reads <see cref="Directions"/>.</summary>
public static class DirectionUtils
{
    public static readonly Direction[] Directions = [Direction.Up, Direction.Down, Direction.Left, Direction.Right];

    /// <summary>One step on the board, whose rows are counted from the top.</summary>
    internal static readonly Int2 Up = new(0, -1), Down = new(0, 1), Left = new(-1, 0), Right = new(1, 0);

    public static readonly Int2[] DirectionVectors = [Up, Down, Left, Right];

    public static readonly Direction[] OppositeDirections = [Direction.Down, Direction.Up, Direction.Right, Direction.Left];

    public static Int2 GetDirectionVector(Direction _direction) => DirectionVectors[(int)_direction];

    public static Direction OppositeDirection(Direction _direction) => OppositeDirections[(int)_direction];

    public static Int2 AddDirection(Int2 _origin, Direction _direction) => _origin + DirectionVectors[(int)_direction];

    /// <summary>Fills in the three places a tile may fall to: straight on, then the two beside that.</summary>
    public static void GetFallPositions(Int2 _origin, Direction _gravityDirection, Int2[] _fallPositions)
    {
        if (_fallPositions.Length < 3) throw new InvalidOperationException("_fallPositions must have a length of at least 3");
        if ((uint)_gravityDirection > (uint)Direction.Right) throw new ArgumentOutOfRangeException(nameof(_gravityDirection), _gravityDirection, null);
        var straight = AddDirection(_origin, _gravityDirection);
        var across = _gravityDirection is Direction.Up or Direction.Down ? Right : Down;
        _fallPositions[0] = straight;
        _fallPositions[1] = straight - across;
        _fallPositions[2] = straight + across;
    }
}
