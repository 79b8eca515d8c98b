using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Two channels of sound that grow as they are written to. They are outside the managed heap: a piece of music goes through gigabytes of
/// them, which the garbage collector would hold on to long afterwards.
/// </summary>
sealed unsafe class StereoBuffer : IDisposable
{
    /// <summary>Frames per second.</summary>
    public const int Rate = 48_000;

    readonly bool isMono;
    float* left, right;
    int capacity;

    /// <param name="isMono">Mixes both channels into one, which then serves as left and right.</param>
    public StereoBuffer(int frames, bool isMono = false)
    {
        this.isMono = isMono;
        Grow(frames);
    }

    public int Length { get; private set; }

    public Span<float> Left => new(left, Length);

    public Span<float> Right => new(right, Length);

    public void Grow(int length)
    {
        if (length <= Length) return;
        if (length > capacity)
        {
            capacity = Math.Max(length, capacity + capacity / 2);
            left = (float*)NativeMemory.Realloc(left, (nuint)capacity * sizeof(float));
            right = isMono ? left : (float*)NativeMemory.Realloc(right, (nuint)capacity * sizeof(float));
        }
        int before = Length;
        Length = length;
        Left[before..].Clear();
        Right[before..].Clear();
    }

    public void Dispose()
    {
        NativeMemory.Free(left);
        if (!isMono) NativeMemory.Free(right);
        left = right = null;
        Length = capacity = 0;
    }

    /// <summary>Mixes in another sound, starting at a frame.</summary>
    public void Add(StereoBuffer other, int at, float toLeft, float toRight, bool swapsSides = false)
    {
        Grow(at + other.Length);
        AddScaled(swapsSides ? other.Right : other.Left, Left[at..], toLeft);
        AddScaled(swapsSides ? other.Left : other.Right, Right[at..], toRight);
    }

    /// <summary>Fills <paramref name="samples"/> with the frames from <paramref name="start"/> on, as interleaved 16-bit numbers.</summary>
    public void CopyTo(Span<short> samples, float factor, int start = 0)
    {
        Span<float> fromLeft = Left[start..], fromRight = Right[start..];
        for (int i = 0; i < samples.Length / 2; i++)
        {
            samples[i * 2] = ToSample(fromLeft[i] * factor);
            samples[i * 2 + 1] = ToSample(fromRight[i] * factor);
        }
    }

    static short ToSample(float value) => (short)MathF.Round(Math.Clamp(value, -1, 1) * short.MaxValue);

    /// <summary>Removes frames from the beginning.</summary>
    public void Drop(int frames)
    {
        Left[frames..].CopyTo(Left);
        if (!isMono) Right[frames..].CopyTo(Right);
        Length -= frames;
    }

    static void AddScaled(ReadOnlySpan<float> from, Span<float> to, float factor)
    {
        to = to[..from.Length];
        for (int i = 0; i < from.Length; i++) to[i] += from[i] * factor;
    }
}
