using System.Buffers;
using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>
/// The next frames of a sound that plays. One thread puts them in ahead of time, the device's takes them out, and neither waits for
/// the other.
/// </summary>
sealed class SoundStream : IDisposable
{
    /// <summary>0.7 seconds lie ready.</summary>
    const int Capacity = 1 << 15;

    readonly RenderedSound sound;
    readonly int start;
    readonly float[] ring = ArrayPool<float>.Shared.Rent(Capacity * 2);
    SafeFileHandle? file;
    int next;
    bool hasLooped;
    volatile bool isClosed;
    long written, heard, end;

    /// <param name="start">The frame with which it begins.</param>
    public SoundStream(RenderedSound sound, int start = 0)
    {
        this.sound = sound;
        this.start = next = start;
        end = sound.LoopFrames > 0 ? long.MaxValue : sound.Frames - start;
        if (IsInFile) Fill(sound.Samples.Length / 2);
        else Fill();
    }

    /// <summary>Whether somebody has to call <see cref="Fill()"/> while it plays, as the device's thread mustn't wait for a disk.</summary>
    public bool IsInFile => sound.File != null;

    /// <summary>Whether nobody listens any more.</summary>
    public bool IsClosed => isClosed;

    /// <summary>How many frames have been put in.</summary>
    public long Written => Volatile.Read(ref written);

    /// <summary>After so many frames nothing follows.</summary>
    public long End => Volatile.Read(ref end);

    /// <summary>Where in the sound a frame of the stream lies.</summary>
    public int PlaceOf(long frame) => (int)(sound.LoopFrames > 0 ? (start + frame) % sound.LoopFrames : start + frame);

    /// <summary>Both channels of a frame that has been put in, and not yet been given back.</summary>
    public ReadOnlySpan<float> this[long frame] => ring.AsSpan((int)(frame % Capacity) * 2, 2);

    /// <summary>Gives back all frames before this one.</summary>
    public void GiveBack(long frame)
    {
        Volatile.Write(ref heard, frame);
        if (!IsInFile) Fill();
    }

    /// <summary>Puts in as much as there is room for. A file that can't be read ends the sound.</summary>
    public void Fill()
    {
        try { Fill(sound.LoopFrames > 0 ? sound.LoopFrames : sound.Frames); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Volatile.Write(ref end, written);
            EngineLog.Warning($"A sound breaks off, as its file can't be read: {error.Message}");
        }
    }

    /// <summary>Says that nobody listens any more. Whoever fills the stream then disposes of it.</summary>
    public void Close()
    {
        isClosed = true;
        if (!IsInFile) Dispose();
    }

    public void Dispose()
    {
        file?.Dispose();
        ArrayPool<float>.Shared.Return(ring);
    }

    /// <summary>A piece starts again on the exact frame, while the last round's tail rings out over the new one.</summary>
    void Fill(int last)
    {
        Span<short> part = stackalloc short[2048];
        while (next < last && written < end)
        {
            int at = (int)(written % Capacity), free = (int)(Capacity - (written - Volatile.Read(ref heard)));
            int count = Math.Min(Math.Min(free, Capacity - at), Math.Min(part.Length / 2, last - next));
            if (count == 0) return;
            var to = ring.AsSpan(at * 2, count * 2);
            var samples = part[..to.Length];
            Read(next, samples);
            for (int i = 0; i < samples.Length; i++) to[i] = samples[i];
            int ringing = hasLooped ? Math.Min(count, sound.Frames - sound.LoopFrames - next) : 0;
            if (ringing > 0)
            {
                samples = samples[..(ringing * 2)];
                Read(sound.LoopFrames + next, samples);
                for (int i = 0; i < samples.Length; i++) to[i] += samples[i];
            }
            next += count;
            if (next == sound.LoopFrames) (next, hasLooped) = (0, true);
            Volatile.Write(ref written, written + count);
        }
    }

    void Read(int frame, Span<short> to)
    {
        if (frame * 2 + to.Length <= sound.Samples.Length)
        {
            sound.Samples.AsSpan(frame * 2, to.Length).CopyTo(to);
            return;
        }
        var (path, begin, _) = sound.File!;
        file ??= File.OpenHandle(path, share: FileShare.ReadWrite | FileShare.Delete);
        long at = begin + frame * 2L * sizeof(short);
        for (var bytes = MemoryMarshal.AsBytes(to); bytes.Length > 0;)
        {
            int count = RandomAccess.Read(file, bytes, at);
            if (count == 0) throw new EndOfStreamException($"{path} has become shorter.");
            at += count;
            bytes = bytes[count..];
        }
    }
}

/// <summary>The thread that reads on in the files of all that plays.</summary>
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
                if (!streams[i].IsClosed) streams[i].Fill();
                else
                {
                    streams[i].Dispose();
                    streams.RemoveAt(i);
                }
            }
        }
    }
}
