namespace Engine;

/// <summary>
/// Holds the sum below −1 dBFS. It looks one block ahead, so that it is down before a peak comes, and lets go slowly.
/// </summary>
sealed class Limiter
{
    public const int BlockFrames = 64;

    static readonly float ceiling = Decibels.ToFactor(-1);

    // Back by 20 dB in half a second.
    static readonly float recovery = Decibels.ToFactor(20f * BlockFrames / (StereoBuffer.Rate / 2));

    readonly float[] waiting = new float[BlockFrames * 2];
    float gain = 1, needed = 1;

    /// <summary>Takes a block and gives back the one before it.</summary>
    public void Process(Span<float> block)
    {
        float peak = 0;
        foreach (float value in block) peak = Math.Max(peak, Math.Abs(value));
        float coming = peak > ceiling ? ceiling / peak : 1;
        // Where two blocks meet, both have to be below the ceiling.
        float next = Math.Min(Math.Min(needed, coming), Math.Min(gain * recovery, 1));
        for (int i = 0; i < block.Length; i += 2)
        {
            float factor = gain + (next - gain) * i / block.Length;
            (block[i], waiting[i]) = (waiting[i] * factor, block[i]);
            (block[i + 1], waiting[i + 1]) = (waiting[i + 1] * factor, block[i + 1]);
        }
        (gain, needed) = (next, coming);
    }
}
