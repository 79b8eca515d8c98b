using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>
/// Renders sounds in the background, in the order of their file, and caches them on disk for the next start. Memory holds only the
/// beginning of each effect, so that it plays at once.
/// </summary>
sealed class SoundStore(SoundBook effects, MusicBook music, CancellationToken cancel)
{
    /// <summary>Increase this when the same recipe will sound different, or players will keep hearing the old sound.</summary>
    const int Version = 1;

    /// <summary>An eighth of a second, in which the disk can deliver what follows.</summary>
    const int SamplesInMemory = StereoBuffer.Rate / 8 * 2;

    readonly string folder = Path.Combine(AppFolders.Cache, "sounds");
    readonly Dictionary<SoundCue, RenderedSound[]> ready = [];
    readonly Dictionary<MusicPiece, RenderedSound> pieces = [];
    readonly Queue<SoundCue> wanted = new();
    readonly Lock guard = new(), makingMusic = new();

    /// <summary>Renders all effects, then caches all pieces on disk.</summary>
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

    /// <summary>Null while it isn't ready; it is then rendered next.</summary>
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
            if (pieces.TryGetValue(piece, out var known)) return known;
            var sound = Kept(KeyOf(piece.Recipe), file => Write(file, piece), () => [SoundRenderer.Render(piece)])[0];
            if (sound.File != null) pieces.Add(piece, sound);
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
        var made = Enumerable.Range(0, cue.TakeCount).Select(take => SoundRenderer.Render(cue, take));
        var takes = Kept(KeyOf(cue.Recipe), file => Write(file, made), () => [.. made]);
        lock (guard) ready[cue] = takes;
    }

    static string KeyOf(string recipe) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{Version} {recipe}")))[..24];

    /// <param name="write">Renders what isn't cached yet.</param>
    /// <param name="make">Renders it in memory, if nothing can be written.</param>
    RenderedSound[] Kept(string key, Action<Stream> write, Func<RenderedSound[]> make)
    {
        string path = Path.Combine(folder, key);
        try { if (File.Exists(path) && Read(path) is { } kept) return kept; }
        catch (IOException) { }                     // rendered again below
        try
        {
            SafeFile.Write(path, write, static (file, write) =>
            {
                write(file);
                file.Position = 0;
                file.Write(MD5.HashData(file));
            });
            if (Read(path) is { } written) return written;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"A sound could not be kept and will be made again at the next start: {error.Message}");
        }
        return make();
    }

    /// <summary>For each sound, the number of samples, its loop point, and the samples; a checksum ends the file.</summary>
    static void Write(Stream file, IEnumerable<RenderedSound> sounds)
    {
        foreach (var sound in sounds)
        {
            WriteHead(file, sound.Frames, sound.LoopFrames);
            file.Write(MemoryMarshal.AsBytes(sound.Samples.AsSpan(0, sound.Frames * 2)));
        }
    }

    static void Write(Stream file, MusicPiece piece)
    {
        WriteHead(file, 0, 0);
        var (frames, loopFrames) = SoundRenderer.Render(piece, file);
        file.Position = 0;
        WriteHead(file, frames, loopFrames);
        NativeHeap.Trim();
    }

    static void WriteHead(Stream file, int frames, int loopFrames) => file.Write(MemoryMarshal.AsBytes<int>([frames * 2, loopFrames]));

    /// <returns>Null if the file is damaged.</returns>
    static RenderedSound[]? Read(string path)
    {
        var file = File.OpenHandle(path, share: FileShare.ReadWrite | FileShare.Delete);
        var sounds = Read(file);
        if (sounds is null) file.Dispose();
        return sounds;
    }

    static RenderedSound[]? Read(SafeFileHandle file)
    {
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        var sounds = new List<RenderedSound>();
        byte[] part = new byte[1 << 16];
        long at = 0, end = RandomAccess.GetLength(file) - MD5.HashSizeInBytes;
        while (at < end)
        {
            int[] head = Take<int>(2);
            long next = at + (long)head[0] * sizeof(short);
            if (next < at || next > end) return null;
            var whole = new SoundInFile(file, at, head[0] / 2);
            sounds.Add(new(Take<short>(head[1] > 0 ? 0 : Math.Min(head[0], SamplesInMemory)), LoopFrames: head[1], whole));
            while (at < next) Fill(part.AsSpan(0, (int)Math.Min(next - at, part.Length)));
        }
        byte[] found = sum.GetCurrentHash();
        return sounds.Count > 0 && Take<byte>(found.Length).AsSpan().SequenceEqual(found) ? [.. sounds] : null;

        T[] Take<T>(int count) where T : struct
        {
            var numbers = new T[count];
            Fill(MemoryMarshal.AsBytes(numbers.AsSpan()));
            return numbers;
        }

        void Fill(Span<byte> bytes)
        {
            SoundInFile.Read(file, at, bytes);
            sum.AppendData(bytes);
            at += bytes.Length;
        }
    }

    /// <summary>Deletes sounds that no recipe needs any more.</summary>
    void DropOld()
    {
        if (!Directory.Exists(folder)) return;
        var used = effects.Cues.Select(c => KeyOf(c.Recipe)).Concat(music.Pieces.Select(p => KeyOf(p.Recipe))).ToHashSet();
        foreach (string path in Directory.EnumerateFiles(folder))
            if (!used.Contains(Path.GetFileName(path))) File.Delete(path);
    }
}
