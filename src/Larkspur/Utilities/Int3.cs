namespace Larkspur.Utilities;

/// <summary>Three whole numbers: a place on a board and its layer.</summary>
public readonly record struct Int3(int X, int Y, int Z)
{
    public static Int3 operator +(Int3 left, Int3 right) => new(left.X + right.X, left.Y + right.Y, left.Z + right.Z);
    public static Int3 operator -(Int3 left, Int3 right) => new(left.X - right.X, left.Y - right.Y, left.Z - right.Z);
    public override string ToString() => $"({X}, {Y}, {Z})";
}
