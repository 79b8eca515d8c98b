namespace Engine;

/// <summary>Measures loudness as people hear it, in LUFS: Recommendation ITU-R BS.1770.</summary>
static class Loudness
{
    public const float Silence = -100;

    const int Rate = StereoBuffer.Rate, Hop = Rate / 100;

    /// <summary>The loudest 0.2 seconds.</summary>
    public static float Loudest(StereoBuffer sound)
    {
        var powers = HopPowers(sound, sound.Length);
        const int window = 20;
        double sum = 0, most = 0;
        for (int i = 0; i < powers.Length; i++)
        {
            sum += powers[i] - (i >= window ? powers[i - window] : 0);
            most = Math.Max(most, sum / window);
        }
        return FromPower(most);
    }

    /// <summary>
    /// A whole piece up to a frame: blocks of 0.4 s that overlap by three quarters, without the silent and the much quieter ones.
    /// </summary>
    public static float Whole(StereoBuffer sound, int frames)
    {
        var powers = HopPowers(sound, frames);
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

    /// <summary>The weighted power of each hundredth of a second, both channels added; the last one is filled up with silence.</summary>
    static double[] HopPowers(StereoBuffer sound, int frames)
    {
        var powers = new double[(frames + Hop - 1) / Hop];
        Add(sound.Left[..frames], powers);
        Add(sound.Right[..frames], powers);
        return powers;
    }

    static void Add(ReadOnlySpan<float> channel, double[] powers)
    {
        // The recommendation's two filters for 48 kHz: a head in a sound field, and the ear's dislike of lows.
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0, z1 = 0, z2 = 0;
        for (int i = 0; i < channel.Length; i++)
        {
            double x = channel[i];
            double y = 1.53512485958697 * x - 2.69169618940638 * x1 + 1.19839281085285 * x2 + 1.69065929318241 * y1 - 0.73248077421585 * y2;
            double z = y - 2 * y1 + y2 + 1.99004745483398 * z1 - 0.99007225036621 * z2;
            (x2, x1, y2, y1, z2, z1) = (x1, x, y1, y, z1, z);
            powers[i / Hop] += z * z / Hop;
        }
    }
}
