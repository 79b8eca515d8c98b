using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// A ring buffer with the next frames of a playing sound. One thread fills it ahead of time, the audio thread reads it, and neither waits
/// for the other. It is outside the managed heap, which would keep room for everything that ever played at once.
/// </summary>
sealed unsafe class SoundStream : IDisposable
{
    /// <summary>Buffers 1.4 seconds of a piece, and half as much of an effect, as many of those play at once.</summary>
    const int PieceFrames = 1 << 16, EffectFrames = 1 << 15;

    readonly RenderedSound sound;
    readonly int start;
    readonly int length;
    short* ring;
    int next;
    bool hasLooped;
    volatile bool isClosed;
    long written, heard, end;

    /// <param name="start">The frame at which it starts.</param>
    public SoundStream(RenderedSound sound, int start = 0)
    {
        this.sound = sound;
        this.start = next = start;
        length = 2 * (sound.LoopFrames > 0 ? PieceFrames : EffectFrames);
        ring = (short*)NativeMemory.Alloc((nuint)length, sizeof(short));
        end = sound.LoopFrames > 0 ? long.MaxValue : sound.Frames - start;
        if (IsInFile) Fill(sound.Samples.Length / 2);
        else Fill();
    }

    /// <summary>Whether <see cref="Fill()"/> has to be called while it plays, as the audio thread mustn't wait for a disk.</summary>
    public bool IsInFile => sound.File != null;

    /// <summary>Whether nobody needs it any more.</summary>
    public bool IsClosed => isClosed;

    /// <summary>How many frames have been written.</summary>
    public long Written => Volatile.Read(ref written);

    public bool IsHalfEmpty => (written - Volatile.Read(ref heard)) * 4 < length;

    /// <summary>The number of frames after which the sound is over.</summary>
    public long End => Volatile.Read(ref end);

    /// <summary>The position in the sound of a frame in the stream.</summary>
    public int PlaceOf(long frame) => (int)(sound.LoopFrames > 0 ? (start + frame) % sound.LoopFrames : start + frame);

    /// <summary>Both channels of a frame that has been written and not yet released.</summary>
    public ReadOnlySpan<short> this[long frame] => new(ring + IndexOf(frame), 2);

    /// <summary>Releases all frames before this one.</summary>
    public void GiveBack(long frame)
    {
        Volatile.Write(ref heard, frame);
        if (!IsInFile) Fill();
    }

    /// <summary>Writes as much as there is room for. A file that can't be read ends the sound.</summary>
    public void Fill()
    {
        try { Fill(sound.LoopFrames > 0 ? sound.LoopFrames : sound.Frames); }
        catch (IOException error)
        {
            Volatile.Write(ref end, written);
            EngineLog.Warning($"A sound stopped early, as its file can't be read: {error.Message}");
        }
    }

    /// <summary>Marks it as no longer needed. The thread that fills it then disposes of it.</summary>
    public void Close()
    {
        isClosed = true;
        if (!IsInFile) Dispose();
    }

    public void Dispose()
    {
        NativeMemory.Free(ring);
        ring = null;
    }

    /// <summary>A piece loops on the exact frame, while the tail of the previous loop rings out over the new one.</summary>
    void Fill(int last)
    {
        while (next < last && written < end)
        {
            int at = IndexOf(written), free = length - (int)(written - Volatile.Read(ref heard)) * 2;
            int count = Math.Min(Math.Min(free, length - at) / 2, last - next);
            int ringing = hasLooped ? sound.Frames - sound.LoopFrames - next : 0;
            if (ringing > 0) count = Math.Min(count, Math.Min(ringing, TailFrames));
            if (count == 0) return;
            var to = new Span<short>(ring + at, count * 2);
            Read(next, to);
            if (ringing > 0) AddTail(to);
            next += count;
            if (next == sound.LoopFrames) (next, hasLooped) = (0, true);
            Volatile.Write(ref written, written + count);
        }
    }

    const int TailFrames = 1 << 12;

    void AddTail(Span<short> to)
    {
        Span<short> tail = stackalloc short[TailFrames * 2];
        tail = tail[..to.Length];
        Read(sound.LoopFrames + next, tail);
        for (int i = 0; i < to.Length; i++) to[i] = (short)Math.Clamp(to[i] + tail[i], short.MinValue, short.MaxValue);
    }

    int IndexOf(long frame) => (int)(frame * 2 & (length - 1));

    void Read(int frame, Span<short> to)
    {
        if (frame * 2 + to.Length <= sound.Samples.Length) sound.Samples.AsSpan(frame * 2, to.Length).CopyTo(to);
        else sound.File!.Read(frame, to);
    }
}

/// <summary>The thread that reads ahead in the files of all playing sounds.</summary>
static class SoundReader
{
    const int MillisecondsBetweenRounds = 50;

    static readonly BlockingCollection<SoundStream> begun = [];

    static SoundReader() =>
        new Thread(Work) { IsBackground = true, Priority = ThreadPriority.AboveNormal, Name = "Sound reader" }.Start();

    public static void Add(SoundStream stream) => begun.Add(stream);

    static void Work()
    {
        var streams = new List<SoundStream>();
        while (true)
        {
            if (begun.TryTake(out var fresh, streams.Count > 0 ? MillisecondsBetweenRounds : Timeout.Infinite)) streams.Add(fresh);
            for (int i = streams.Count - 1; i >= 0; i--)
            {
                if (streams[i].IsClosed)
                {
                    streams[i].Dispose();
                    streams.RemoveAt(i);
                }
                else if (streams[i].IsHalfEmpty) streams[i].Fill();      // a slow disk takes as long for a little as for a lot
            }
        }
    }
}
