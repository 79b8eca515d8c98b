namespace Engine;

/// <summary>A position on a grid with layers.</summary>
public readonly record struct Int3(int X, int Y, int Z)
{
    public Int3(Int2 place, int z) : this(place.X, place.Y, z) { }

    public Int2 XY => new(X, Y);

    public static Int3 operator +(Int3 a, Int3 b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);

    public static Int3 operator -(Int3 a, Int3 b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);

    /// <summary>Used in stored fingerprints of boards and levels, so its constants must never change.</summary>
    public override int GetHashCode() => (int)((uint)X * 0x4C7F6DD1 + (uint)Y * 0x4822A3E9 + (uint)Z * 0xAAC3C25D + 0xD21D0945);

    public override string ToString() => $"({X}, {Y}, {Z})";
}
