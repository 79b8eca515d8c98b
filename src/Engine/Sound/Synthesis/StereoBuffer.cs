namespace Engine;

/// <summary>Two channels of sound that grow as they are written to.</summary>
sealed class StereoBuffer(int frames)
{
    /// <summary>Frames a second.</summary>
    public const int Rate = 48_000;

    float[] left = new float[frames], right = new float[frames];

    public int Length { get; private set; } = frames;

    public Span<float> Left => left.AsSpan(0, Length);

    public Span<float> Right => right.AsSpan(0, Length);

    public void Grow(int length)
    {
        if (length <= Length) return;
        if (length > left.Length)
        {
            int room = Math.Max(length, left.Length + left.Length / 2);
            Array.Resize(ref left, room);
            Array.Resize(ref right, room);
        }
        Length = length;
    }

    /// <summary>Adds another sound from a frame on.</summary>
    public void Add(StereoBuffer other, int at, float toLeft, float toRight, bool swapsSides = false)
    {
        Grow(at + other.Length);
        AddScaled(swapsSides ? other.Right : other.Left, Left[at..], toLeft);
        AddScaled(swapsSides ? other.Left : other.Right, Right[at..], toRight);
    }

    public void Scale(float factor)
    {
        foreach (ref float value in Left) value *= factor;
        foreach (ref float value in Right) value *= factor;
    }

    static void AddScaled(ReadOnlySpan<float> from, Span<float> to, float factor)
    {
        to = to[..from.Length];
        for (int i = 0; i < from.Length; i++) to[i] += from[i] * factor;
    }
}
