namespace Engine;

/// <summary>
/// The reverb: all-pass filters that blur, then eight delays that feed each other (a feedback delay network with a Householder matrix). It
/// keeps ringing from one part of a sound to the next.
/// </summary>
sealed class Room
{
    const int Rate = StereoBuffer.Rate;
    const float Decay = 1.1f;

    /// <summary>How many frames until it falls silent.</summary>
    public const int Tail = (int)(Decay * 80 / 60 * Rate);

    static readonly int[] blurs = [3, 5, 7, 11], delays = [31, 37, 41, 43, 47, 53, 59, 61];

    readonly AllPass[] blurring = [.. blurs.Select(milliseconds => new AllPass(milliseconds * Rate / 1000))];
    readonly float[][] lines = [.. delays.Select(milliseconds => new float[milliseconds * Rate / 1000])];
    readonly float[] dying = [.. delays.Select(milliseconds => MathF.Pow(10, -3 * milliseconds / (1000 * Decay)))];
    readonly float[] heard = new float[delays.Length];
    readonly int[] places = new int[delays.Length];
    TwoPoleFilter floor = new(FilterKind.High, 0.7f);

    public Room() => floor.Tune(150);

    /// <summary>Adds the reverb of what was sent to the room.</summary>
    /// <param name="sent">Both channels mixed into one. It is overwritten.</param>
    public void Add(Span<float> sent, Span<float> left, Span<float> right)
    {
        foreach (ref float value in sent) value = floor.Next(value / 2);
        foreach (var blur in blurring) blur.Process(sent);
        float share = 1 - MathF.Exp(-2 * MathF.PI * 3500 / Rate);       // of a one-pole low-pass
        for (int i = 0; i < sent.Length; i++)
        {
            float sum = 0;
            for (int k = 0; k < lines.Length; k++)
            {
                heard[k] += share * (lines[k][places[k]] * dying[k] - heard[k]);
                sum += heard[k];
            }
            float fresh = sent[i] - sum / 4;
            for (int k = 0; k < lines.Length; k++)
            {
                lines[k][places[k]] = heard[k] + fresh;
                if (++places[k] == lines[k].Length) places[k] = 0;
            }
            left[i] += (heard[0] + heard[2] + heard[4] + heard[6]) / 2;
            right[i] += (heard[1] + heard[3] + heard[5] + heard[7]) / 2;
        }
    }

    sealed class AllPass(int delay)
    {
        const float Gain = 0.6f;

        readonly float[] line = new float[delay];
        int at;

        public void Process(Span<float> sound)
        {
            foreach (ref float value in sound)
            {
                float stored = line[at], fresh = value + Gain * stored;
                line[at] = fresh;
                value = stored - Gain * fresh;
                if (++at == line.Length) at = 0;
            }
        }
    }
}
