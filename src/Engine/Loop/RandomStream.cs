namespace Engine;

/// <summary>
/// A stream of random numbers with a memory of one value, so that whoever copies it copies the future too: a 32-bit
/// xorshift. Each draw uses the state as it stands and then steps it. Keep it in a field and pass it by reference.
/// </summary>
public struct RandomStream
{
    /// <summary>The whole state. A stream at 0 would stay there.</summary>
    public uint State;

    /// <summary>Begins one step after the seed. The one seed without a sequence, 0, is replaced by a fixed one.</summary>
    public RandomStream(uint seed)
    {
        State = seed != 0 ? seed : 0x6E624EB7;
        Next();
    }

    public uint Next()
    {
        uint drawn = State;
        State ^= State << 13;
        State ^= State >> 17;
        State ^= State << 5;
        return drawn;
    }

    /// <summary>A whole number from 0 and below <paramref name="below"/>.</summary>
    public int Index(int below) => (int)((ulong)Next() * (uint)below >> 32);

    /// <summary>A real number from 0 and below 1, in steps of 2^-23.</summary>
    public float Real() => BitConverter.UInt32BitsToSingle(0x3F800000 | Next() >> 9) - 1f;

    public bool Truth() => (Next() & 1) != 0;
}
