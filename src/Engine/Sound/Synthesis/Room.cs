namespace Engine;

/// <summary>
/// The room around the sounds: all-passes that blur, then eight delays that feed each other (a feedback delay network with a
/// Householder matrix).
/// </summary>
static class Room
{
    const int Rate = StereoBuffer.Rate;
    const float Decay = 1.1f;

    static readonly int[] blurs = [3, 5, 7, 11], delays = [31, 37, 41, 43, 47, 53, 59, 61];

    /// <summary>Adds the room's answer to what was sent there.</summary>
    /// <param name="sent">Both channels added up in one. It is used up, and its memory given back.</param>
    public static void Add(StereoBuffer sent, StereoBuffer to)
    {
        int length = sent.Length;
        if (length == 0) return;
        var input = sent.Left;
        var floor = new TwoPoleFilter(FilterKind.High, 0.7f);
        floor.Tune(150);
        for (int i = 0; i < length; i++) input[i] = floor.Next(input[i] / 2);
        foreach (int milliseconds in blurs) AllPass(input, milliseconds * Rate / 1000);

        int total = length + (int)(Decay * 80 / 60 * Rate);
        to.Grow(total);
        var lines = new float[delays.Length][];
        var places = new int[delays.Length];
        var dying = new float[delays.Length];
        var heard = new float[delays.Length];
        float share = 1 - MathF.Exp(-2 * MathF.PI * 3500 / Rate);       // of a one-pole low-pass
        for (int k = 0; k < delays.Length; k++)
        {
            lines[k] = new float[delays[k] * Rate / 1000];
            dying[k] = MathF.Pow(10, -3 * delays[k] / (1000 * Decay));
        }
        Span<float> left = to.Left, right = to.Right;
        for (int i = 0; i < total; i++)
        {
            float sum = 0;
            for (int k = 0; k < lines.Length; k++)
            {
                heard[k] += share * (lines[k][places[k]] * dying[k] - heard[k]);
                sum += heard[k];
            }
            float fresh = (i < length ? input[i] : 0) - sum / 4;
            for (int k = 0; k < lines.Length; k++)
            {
                lines[k][places[k]] = heard[k] + fresh;
                if (++places[k] == lines[k].Length) places[k] = 0;
            }
            left[i] += (heard[0] + heard[2] + heard[4] + heard[6]) / 2;
            right[i] += (heard[1] + heard[3] + heard[5] + heard[7]) / 2;
        }
        sent.Dispose();
    }

    static void AllPass(Span<float> sound, int delay)
    {
        const float gain = 0.6f;
        var line = new float[delay];
        int at = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            float stored = line[at], fresh = sound[i] + gain * stored;
            line[at] = fresh;
            sound[i] = stored - gain * fresh;
            if (++at == delay) at = 0;
        }
    }
}
