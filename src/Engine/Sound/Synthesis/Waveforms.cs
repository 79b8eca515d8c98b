using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Single periods of waves, summed from sines that stay below half the sample rate, so that nothing folds back into the
/// audible range.
/// </summary>
static class Waveforms
{
    public const int Size = 4096;

    const float HighestPartial = 20_000;

    static readonly ConcurrentDictionary<(SoundWave, int), float[]> known = new();

    public static readonly float[] Sine = Make(SoundWave.Sine, 1);

    /// <summary>A period with its first value repeated at its end.</summary>
    /// <param name="highest">The highest frequency at which it will be played.</param>
    public static float[] For(SoundWave wave, float highest)
    {
        if (wave == SoundWave.Sine) return Sine;
        int partials = Math.Clamp((int)(HighestPartial / highest), 1, Size / 4);
        // Neighbouring numbers share a table, or each note would need its own.
        if (partials > 16) partials -= partials % (int)Math.Pow(2, Math.Floor(Math.Log2(partials)) - 4);
        return known.GetOrAdd((wave, partials), static key => Make(key.Item1, key.Item2));
    }

    /// <param name="phase">In periods; never negative.</param>
    public static float Read(float[] table, double phase)
    {
        double place = (phase - (long)phase) * Size;
        int index = (int)place;
        float share = (float)(place - index);
        return table[index] + (table[index + 1] - table[index]) * share;
    }

    static float[] Make(SoundWave wave, int partials)
    {
        // The Fourier series of each wave, with peaks at 1.
        var table = new float[Size + 1];
        for (int n = 1; n <= partials; n++)
        {
            double level = wave switch
            {
                SoundWave.Saw => 2 / (Math.PI * n),
                SoundWave.Square => n % 2 == 1 ? 4 / (Math.PI * n) : 0,
                SoundWave.Triangle => n % 2 == 1 ? 8 / (Math.PI * Math.PI * n * n) * (n % 4 == 1 ? 1 : -1) : 0,
                _ => n == 1 ? 1 : 0,
            };
            if (level == 0) continue;
            for (int i = 0; i < Size; i++) table[i] += (float)(level * Math.Sin(2 * Math.PI * ((long)i * n % Size) / Size));
        }
        table[Size] = table[0];
        return table;
    }
}
