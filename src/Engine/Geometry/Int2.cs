namespace Engine;

/// <summary>A position or size on a grid. On boards, X is the column from the left and Y the row from the top.</summary>
public readonly record struct Int2(int X, int Y)
{
    public static readonly Int2 Zero = new(0, 0);
    public static readonly Int2 One = new(1, 1);

    public static Int2 operator +(Int2 a, Int2 b) => new(a.X + b.X, a.Y + b.Y);

    public static Int2 operator -(Int2 a, Int2 b) => new(a.X - b.X, a.Y - b.Y);

    public static Int2 operator -(Int2 a) => new(-a.X, -a.Y);

    public static Int2 operator *(Int2 a, int factor) => new(a.X * factor, a.Y * factor);

    /// <summary>Used in stored fingerprints of boards and levels, so its constants must never change.</summary>
    public override int GetHashCode() => (int)((uint)X * 0x83B58237 + (uint)Y * 0x833E3E29 + 0xA9D919BF);

    public override string ToString() => $"({X}, {Y})";
}
