namespace Engine;

/// <summary>Finished sound: both channels in turn, as 16-bit numbers.</summary>
/// <param name="LoopFrames">Where a piece starts again, while what follows rings out; 0 for effects.</param>
sealed record RenderedSound(short[] Samples, int LoopFrames = 0)
{
    public int Frames => Samples.Length / 2;

    /// <summary>Takes over a levelled buffer and leaves out the silence at its end.</summary>
    public static RenderedSound From(StereoBuffer buffer, int loopFrames = 0)
    {
        const float silent = 2e-4f;             // −74 dBFS: drowned by any room
        int end = buffer.Length;
        Span<float> left = buffer.Left, right = buffer.Right;
        while (end > loopFrames && Math.Abs(left[end - 1]) < silent && Math.Abs(right[end - 1]) < silent) end--;
        var samples = new short[end * 2];
        int fade = Math.Min(StereoBuffer.Rate / 100, end);
        for (int i = 0; i < end; i++)
        {
            float level = short.MaxValue * Math.Min(1, (float)(end - i) / fade);
            samples[i * 2] = (short)MathF.Round(Math.Clamp(left[i], -1, 1) * level);
            samples[i * 2 + 1] = (short)MathF.Round(Math.Clamp(right[i], -1, 1) * level);
        }
        return new(samples, loopFrames);
    }
}
