namespace Engine;

/// <summary>
/// The platform's random source: a 32-bit xorshift, the same on every machine and runtime. Each thread draws from a stream
/// of its own. Tests and tools give it a seed.
/// </summary>
public static class Chance
{
    [ThreadStatic] static uint state;

    /// <summary>The current thread's state, to be kept and put back. Never 0.</summary>
    public static uint State
    {
        get => state != 0 ? state : state = FreshSeed();
        set => state = value != 0 ? value : 0x9E3779B9;
    }

    /// <summary>Starts the current thread's stream anew.</summary>
    public static void Seed(int seed)
    {
        // Neighbouring seeds are spread out (the finaliser of MurmurHash3), so that their first draws differ.
        uint mixed = (uint)seed;
        mixed = (mixed ^ mixed >> 16) * 0x85EBCA6B;
        mixed = (mixed ^ mixed >> 13) * 0xC2B2AE35;
        State = mixed ^ mixed >> 16;
    }

    public static uint Next()
    {
        uint next = State;
        next ^= next << 13;
        next ^= next >> 17;
        next ^= next << 5;
        return state = next;
    }

    /// <summary>
    /// A whole number from <paramref name="from"/> on and below <paramref name="below"/>; an empty range gives its start.
    /// </summary>
    public static int Range(int from, int below) => below <= from ? from : (int)(from + Next() % ((long)below - from));

    /// <summary>A real number between both, ends included.</summary>
    public static float Range(float from, float to) => from + (to - from) * Value;

    /// <summary>A real number from 0 to 1, both included.</summary>
    public static float Value => (Next() >> 8) / (float)0xFFFFFF;

    static uint FreshSeed()
    {
        uint seed = (uint)Random.Shared.Next(int.MinValue, int.MaxValue);
        return seed != 0 ? seed : 1;
    }
}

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
