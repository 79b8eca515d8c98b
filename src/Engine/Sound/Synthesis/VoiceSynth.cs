using System.Collections.Concurrent;

namespace Engine;

/// <summary>Renders notes of a voice, each voice equally loud.</summary>
static class VoiceSynth
{
    /// <summary>
    /// The loudness to which every voice's C5 of 0.3 s is normalised, in LUFS. Any value will do, as effects
    /// and pieces are normalised again.
    /// </summary>
    const float CommonLoudness = -20;

    public static StereoBuffer Render(SoundVoice voice, float pitch, float length, float gain, ref RandomStream chance)
    {
        if (voice.Level == 0) voice.Level = MeasureLevel(voice);
        return Render(voice, pitch, length, ref chance, gain * voice.Level);
    }

    static StereoBuffer Render(SoundVoice voice, float pitch, float length, ref RandomStream chance, float gain)
    {
        var note = new StereoBuffer(0);
        foreach (var layer in voice.Layers) LayerSynth.Add(layer, pitch, length, gain, ref chance, note);
        return note;
    }

    static float MeasureLevel(SoundVoice voice)
    {
        var chance = new RandomStream(0x2545F491);
        using var note = Render(voice, Pitch.C5, 0.3f, ref chance, 1);
        float loudness = Loudness.Loudest(note);
        return Decibels.ToFactor(CommonLoudness - loudness);
    }
}

/// <summary>Follows a note's frequency through its slide and vibrato, frame by frame.</summary>
struct PitchMotion(SoundLayer layer, float frequency)
{
    const int Rate = StereoBuffer.Rate, ControlFrames = 16;

    readonly float dying = layer.SlideTime > 0 ? MathF.Pow(10, -3f * ControlFrames / (layer.SlideTime * Rate)) : 0;
    float slide = layer.Slide;
    double step = frequency / Rate;
    int frame;

    /// <summary>How much of a period passes until the next frame.</summary>
    public double Next()
    {
        if (frame % ControlFrames == 0 && (layer.VibratoCents != 0 || slide != 0))
        {
            float seconds = (float)frame / Rate;
            float semitones = slide
                + layer.VibratoCents / 100 * Math.Min(seconds * 2, 1) * MathF.Sin(2 * MathF.PI * layer.VibratoRate * seconds);
            step = frequency * MathF.Pow(2, semitones / 12) / Rate;
            slide = Math.Abs(slide) > 1e-4f ? slide * dying : 0;
        }
        frame++;
        return step;
    }
}

/// <summary>Wavetables of a single period, summed from sines below half the sample rate, so that there is no aliasing.</summary>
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
        // Similar numbers of partials share a table, or each note would need its own.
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

/// <summary>
/// A state-variable filter by the trapezoidal rule (V. Zavalishin, The Art of VA Filter Design, chapter 4): it stays stable
/// while its cutoff moves.
/// </summary>
struct TwoPoleFilter(FilterKind kind, float resonance)
{
    readonly float damping = 1 / Math.Max(resonance, 0.1f);
    float a1, a2, a3, first, second;

    public void Tune(float cutoff)
    {
        float g = MathF.Tan(MathF.PI * Math.Clamp(cutoff, 10, StereoBuffer.Rate * 0.49f) / StereoBuffer.Rate);
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }

    public float Next(float input)
    {
        float v3 = input - second;
        float band = a1 * first + a2 * v3, low = second + a2 * first + a3 * v3;
        first = 2 * band - first;
        second = 2 * low - second;
        return kind switch
        {
            FilterKind.Low => low,
            FilterKind.Band => damping * band,          // the centre stays as loud as it was
            _ => input - damping * band - low,
        };
    }
}
