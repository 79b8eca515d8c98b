using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Makes sounds ready in the background, in the order of their file, and keeps them: effects in memory, all on the device's
/// disk, so that the next start finds them made.
/// </summary>
sealed class SoundStore(SoundBook effects, MusicBook music, CancellationToken cancel)
{
    /// <summary>Raise it when the same recipe comes to sound different, or players go on hearing the old sound.</summary>
    const int Version = 1;

    readonly string folder = Path.Combine(AppFolders.Cache, "sounds");
    readonly Dictionary<SoundCue, RenderedSound[]> ready = [];
    readonly Queue<SoundCue> wanted = new();
    readonly Lock guard = new(), makingMusic = new();

    /// <summary>Makes all effects, then keeps all pieces on the disk.</summary>
    public void MakeAll()
    {
        Directory.CreateDirectory(folder);
        foreach (var cue in effects.Cues)
        {
            while (NextWanted() is { } first) Make(first);
            Make(cue);
        }
        foreach (var piece in music.Pieces) GetMusic(piece);
        DropOld();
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
            return Kept(KeyOf(piece.Recipe), () => [SoundRenderer.Render(piece)])[0];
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
        try { if (File.Exists(path) && Read(File.ReadAllBytes(path)) is { } kept) return kept; }
        catch (IOException) { }                     // made again below
        var made = make();
        try { SafeFile.Write(path, Write(made)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"A sound could not be kept and will be made again at the next start: {error.Message}");
        }
        return made;
    }

    /// <summary>For each sound its number of samples, where it loops, and the samples; a checksum ends the file.</summary>
    static byte[] Write(RenderedSound[] sounds)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        foreach (var sound in sounds)
        {
            writer.Write(sound.Samples.Length);
            writer.Write(sound.LoopFrames);
            writer.Write(MemoryMarshal.AsBytes<short>(sound.Samples));
        }
        writer.Write(MD5.HashData(stream.GetBuffer().AsSpan(0, (int)stream.Length)));
        return stream.ToArray();
    }

    static RenderedSound[]? Read(byte[] bytes)
    {
        if (bytes.Length <= 16 || !MD5.HashData(bytes.AsSpan(..^16)).AsSpan().SequenceEqual(bytes.AsSpan(^16..))) return null;
        var sounds = new List<RenderedSound>();
        for (int at = 0; at < bytes.Length - 16;)
        {
            var samples = new short[BitConverter.ToInt32(bytes, at)];
            int loop = BitConverter.ToInt32(bytes, at + 4);
            bytes.AsSpan(at + 8, samples.Length * 2).CopyTo(MemoryMarshal.AsBytes(samples.AsSpan()));
            sounds.Add(new(samples, loop));
            at += 8 + samples.Length * 2;
        }
        return [.. sounds];
    }

    /// <summary>Deletes what no recipe asks for any more.</summary>
    void DropOld()
    {
        var used = effects.Cues.Select(c => KeyOf(c.Recipe)).Concat(music.Pieces.Select(p => KeyOf(p.Recipe))).ToHashSet();
        foreach (string path in Directory.EnumerateFiles(folder))
            if (!used.Contains(Path.GetFileName(path))) File.Delete(path);
    }
}
