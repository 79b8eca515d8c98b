namespace Engine;

/// <summary>
/// The engine's random number generator: a 32-bit xorshift, the same on every machine and runtime. Each thread has its own
/// stream. Tests and tools set a seed.
/// </summary>
public static class Chance
{
    [ThreadStatic] static uint state;

    /// <summary>The current thread's state, to save and restore. Never 0.</summary>
    public static uint State
    {
        get => state != 0 ? state : state = FreshSeed();
        set => state = value != 0 ? value : 0x9E3779B9;
    }

    /// <summary>Restarts the current thread's stream from a seed.</summary>
    public static void Seed(int seed)
    {
        // Mixes the seed (with MurmurHash3's finaliser), so that neighbouring seeds begin with different numbers.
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
    /// An integer from <paramref name="from"/> (inclusive) to <paramref name="below"/> (exclusive). An empty range returns its start.
    /// </summary>
    public static int Range(int from, int below) => below <= from ? from : (int)(from + Next() % ((long)below - from));

    /// <summary>A number between the two, both inclusive.</summary>
    public static float Range(float from, float to) => from + (to - from) * Value;

    /// <summary>A number from 0 to 1, both inclusive.</summary>
    public static float Value => (Next() >> 8) / (float)0xFFFFFF;

    static uint FreshSeed()
    {
        uint seed = (uint)Random.Shared.Next(int.MinValue, int.MaxValue);
        return seed != 0 ? seed : 1;
    }
}

/// <summary>
/// A 32-bit xorshift whose whole state is one value, so that a copy yields the same numbers as the original. Each draw uses the current
/// state and then advances it. Keep it in a field and pass it by reference.
/// </summary>
public struct RandomStream
{
    /// <summary>The whole state. A stream at 0 would stay there.</summary>
    public uint State;

    /// <summary>Starts one step after the seed. The only seed without a sequence, 0, is replaced with a fixed one.</summary>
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

    /// <summary>An integer from 0 (inclusive) to <paramref name="below"/> (exclusive).</summary>
    public int Index(int below) => (int)((ulong)Next() * (uint)below >> 32);

    /// <summary>A number from 0 (inclusive) to 1 (exclusive), in steps of 2^-23.</summary>
    public float Real() => BitConverter.UInt32BitsToSingle(0x3F800000 | Next() >> 9) - 1f;

    public bool Truth() => (Next() & 1) != 0;
}
