namespace Engine;

/// <summary>Measures perceived loudness in LUFS, as defined by ITU-R BS.1770.</summary>
sealed class Loudness(int frames)
{
    public const float Silence = -100;

    const int Rate = StereoBuffer.Rate, Hop = Rate / 100;

    /// <summary>The weighted power of each hundredth of a second, summed over both channels; the last one is padded with silence.</summary>
    readonly double[] powers = new double[(frames + Hop - 1) / Hop];

    EarFilter leftEar, rightEar;

    /// <summary>Measures the next part of a sound, ignoring anything beyond its frames.</summary>
    public void Add(ReadOnlySpan<float> left, ReadOnlySpan<float> right)
    {
        int count = Math.Min(left.Length, frames - leftEar.Frame);
        leftEar.Add(left[..count], powers);
        rightEar.Add(right[..count], powers);
    }

    /// <summary>The loudness of the loudest 0.2 seconds.</summary>
    public static float Loudest(StereoBuffer sound)
    {
        double[] powers = Hear(sound, sound.Length).powers;
        const int window = 20;
        double sum = 0, most = 0;
        for (int i = 0; i < powers.Length; i++)
        {
            sum += powers[i] - (i >= window ? powers[i - window] : 0);
            most = Math.Max(most, sum / window);
        }
        return FromPower(most);
    }

    public static float Whole(StereoBuffer sound, int frames) => Hear(sound, frames).Whole();

    /// <summary>The loudness of a whole piece, from 0.4 s blocks with 75% overlap, without silent and much quieter ones.</summary>
    public float Whole()
    {
        var blocks = new List<double>();
        for (int i = 0; i + 40 <= powers.Length; i += 10)
        {
            double sum = 0;
            for (int k = i; k < i + 40; k++) sum += powers[k];
            if (FromPower(sum / 40) > -70) blocks.Add(sum / 40);
        }
        if (blocks.Count == 0) return Silence;
        float gate = FromPower(blocks.Average()) - 10;
        return FromPower(blocks.Where(b => FromPower(b) > gate).Average());
    }

    static float FromPower(double power) => power > 0 ? Math.Max((float)(-0.691 + 10 * Math.Log10(power)), Silence) : Silence;

    static Loudness Hear(StereoBuffer sound, int frames)
    {
        var loudness = new Loudness(frames);
        loudness.Add(sound.Left, sound.Right);
        return loudness;
    }

    /// <summary>The standard's two filters for 48 kHz: the acoustics of the head, and the ear's lower sensitivity to bass.</summary>
    struct EarFilter
    {
        double x1, x2, y1, y2, z1, z2;

        public int Frame { get; private set; }

        public void Add(ReadOnlySpan<float> channel, double[] powers)
        {
            foreach (float x in channel)
            {
                double y = 1.53512485958697 * x - 2.69169618940638 * x1 + 1.19839281085285 * x2
                    + 1.69065929318241 * y1 - 0.73248077421585 * y2;
                double z = y - 2 * y1 + y2 + 1.99004745483398 * z1 - 0.99007225036621 * z2;
                (x2, x1, y2, y1, z2, z1) = (x1, x, y1, y, z1, z);
                powers[Frame++ / Hop] += z * z / Hop;
            }
        }
    }
}
