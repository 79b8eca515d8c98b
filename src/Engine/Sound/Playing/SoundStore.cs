using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Makes sounds ready in the background, in the order of their file, and keeps them on the device's disk, where the next start finds
/// them made. Memory holds only how each effect begins, so that it is heard at once.
/// </summary>
sealed class SoundStore(SoundBook effects, MusicBook music, CancellationToken cancel)
{
    /// <summary>Raise it when the same recipe comes to sound different, or players go on hearing the old sound.</summary>
    const int Version = 1;

    /// <summary>An eighth of a second: the disk has that long for what follows.</summary>
    const int SamplesInMemory = StereoBuffer.Rate / 8 * 2;

    readonly string folder = Path.Combine(AppFolders.Cache, "sounds");
    readonly Dictionary<SoundCue, RenderedSound[]> ready = [];
    readonly Queue<SoundCue> wanted = new();
    readonly Lock guard = new(), makingMusic = new();

    /// <summary>Makes all effects, then keeps all pieces on the disk.</summary>
    public void MakeAll()
    {
        foreach (var cue in effects.Cues)
        {
            while (NextWanted() is { } first) Make(first);
            Make(cue);
        }
        foreach (var piece in music.Pieces)
            if (!File.Exists(Path.Combine(folder, KeyOf(piece.Recipe)))) GetMusic(piece);
        DropOld();
        NativeHeap.Trim();
    }

    /// <summary>Null while it isn't ready; it is then made next.</summary>
    public RenderedSound? Get(SoundCue cue, int take)
    {
        lock (guard)
        {
            if (ready.TryGetValue(cue, out var takes)) return takes[take % takes.Length];
            if (!wanted.Contains(cue)) wanted.Enqueue(cue);
            return null;
        }
    }

    public RenderedSound GetMusic(MusicPiece piece)
    {
        lock (makingMusic)
        {
            cancel.ThrowIfCancellationRequested();
            bool isNew = false;
            var sound = Kept(KeyOf(piece.Recipe), () =>
            {
                isNew = true;
                return [SoundRenderer.Render(piece)];
            })[0];
            if (isNew) Background.Run(NativeHeap.CollectAndTrim).Forget();      // what it was made in is as large as all else together
            return sound;
        }
    }

    SoundCue? NextWanted()
    {
        lock (guard) return wanted.TryDequeue(out var cue) ? cue : null;
    }

    void Make(SoundCue cue)
    {
        cancel.ThrowIfCancellationRequested();
        lock (guard)
            if (ready.ContainsKey(cue)) return;
        var takes = Kept(KeyOf(cue.Recipe), () => [.. Enumerable.Range(0, cue.TakeCount).Select(take => SoundRenderer.Render(cue, take))]);
        lock (guard) ready[cue] = takes;
    }

    static string KeyOf(string recipe) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{Version} {recipe}")))[..24];

    RenderedSound[] Kept(string key, Func<RenderedSound[]> make)
    {
        string path = Path.Combine(folder, key);
        try { if (File.Exists(path) && Read(path) is { } kept) return kept; }
        catch (IOException) { }                     // made again below
        var made = make();
        try
        {
            SafeFile.Write(path, made, Write);
            return Read(path) ?? made;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"A sound could not be kept and will be made again at the next start: {error.Message}");
        }
        return made;
    }

    /// <summary>For each sound its number of samples, where it loops, and the samples; a checksum ends the file.</summary>
    static void Write(Stream file, RenderedSound[] sounds)
    {
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        foreach (var sound in sounds)
        {
            Put<int>([sound.Frames * 2, sound.LoopFrames]);
            Put<short>(sound.Samples.AsSpan(0, sound.Frames * 2));
        }
        file.Write(sum.GetCurrentHash());

        void Put<T>(ReadOnlySpan<T> numbers) where T : struct
        {
            file.Write(MemoryMarshal.AsBytes(numbers));
            sum.AppendData(MemoryMarshal.AsBytes(numbers));
        }
    }

    /// <returns>Null if the file is damaged.</returns>
    static RenderedSound[]? Read(string path)
    {
        using var file = File.OpenRead(path);
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        var sounds = new List<RenderedSound>();
        byte[] part = new byte[1 << 16];
        while (file.Position < file.Length - MD5.HashSizeInBytes)
        {
            int[] head = Take<int>(2);
            long start = file.Position, size = (long)head[0] * sizeof(short);
            if (size < 0 || size > file.Length - start) return null;
            short[] beginning = Take<short>(head[1] > 0 ? 0 : Math.Min(head[0], SamplesInMemory));
            for (long left = start + size - file.Position; left > 0; left = start + size - file.Position)
            {
                var now = part.AsSpan(0, (int)Math.Min(left, part.Length));
                file.ReadExactly(now);
                sum.AppendData(now);
            }
            sounds.Add(new(beginning, LoopFrames: head[1], new(path, start, head[0] / 2)));
        }
        byte[] found = sum.GetCurrentHash();
        return sounds.Count > 0 && Take<byte>(found.Length).AsSpan().SequenceEqual(found) ? [.. sounds] : null;

        T[] Take<T>(int count) where T : struct
        {
            var numbers = new T[count];
            file.ReadExactly(MemoryMarshal.AsBytes(numbers.AsSpan()));
            sum.AppendData(MemoryMarshal.AsBytes(numbers.AsSpan()));
            return numbers;
        }
    }

    /// <summary>Deletes what no recipe asks for any more.</summary>
    void DropOld()
    {
        if (!Directory.Exists(folder)) return;
        var used = effects.Cues.Select(c => KeyOf(c.Recipe)).Concat(music.Pieces.Select(p => KeyOf(p.Recipe))).ToHashSet();
        foreach (string path in Directory.EnumerateFiles(folder))
            if (!used.Contains(Path.GetFileName(path))) File.Delete(path);
    }
}
