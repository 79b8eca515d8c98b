namespace Engine;

/// <summary>
/// A 32-bit xorshift stream (Marsaglia, 13-17-5) that its owner keeps and passes by reference. The state is never 0.
/// </summary>
public struct XorShift32(uint state) : IEquatable<XorShift32>
{
    /// <summary>Kept and restored with whatever the stream belongs to.</summary>
    public uint State = state;

    /// <summary>The present state, after which the stream moves on by one step.</summary>
    public uint Next()
    {
        uint drawn = State;
        State ^= State << 13;
        State ^= State >> 17;
        State ^= State << 5;
        return drawn;
    }

    /// <summary>A whole number from 0 and below a limit.</summary>
    public int Below(int limit) => (int)((ulong)Next() * (uint)limit >> 32);

    public readonly bool Equals(XorShift32 other) => State == other.State;
    public override readonly bool Equals(object? other) => other is XorShift32 stream && Equals(stream);
    public override readonly int GetHashCode() => (int)State;
    public static bool operator ==(XorShift32 left, XorShift32 right) => left.Equals(right);
    public static bool operator !=(XorShift32 left, XorShift32 right) => !left.Equals(right);
}
