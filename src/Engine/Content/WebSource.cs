using System.Collections.Concurrent;
using System.Reflection;
using System.Security.Cryptography;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>
/// Content at a web address, described by its <see cref="ContentManifest"/>. Files are cached by their hash, so that a new build downloads
/// only what changed, and a damaged file is never mistaken for a good one.
/// </summary>
/// <param name="program">
/// The content that ships with the program. It is used until <see cref="OpenAsync"/> has succeeded, so that the program can start and
/// report what is wrong. Files that are the same at the address needn't be downloaded.
/// </param>
sealed partial class WebSource(string template, string cacheFolder, FolderSource? program = null) : IContentSource
{
    /// <summary>How long a server may be silent before a request is given up, so that a dead network doesn't hold up the start.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(15);
    static readonly HttpClient client = new() { Timeout = patience };

    readonly ConcurrentDictionary<(string Path, string Hash), bool> copies = new();
    readonly Lock opening = new();
    Task? open;
    string address = "";

    public string Place => address.Length > 0 ? address : template;

    public ContentIndex? Index { get => field ?? program?.Index; private set; }

    public Task OpenAsync(CancellationToken cancel)
    {
        lock (opening)
        {
            if (open is null or { IsFaulted: true } or { IsCanceled: true }) open = Open(cancel);
            return open;
        }
    }

    public string Locate(ContentEntry entry) => $"{address}/{string.Join('/', entry.Path.Split('/').Select(Uri.EscapeDataString))}";

    public bool IsOnDevice(ContentEntry entry) => ComesWithProgram(entry) || IsCached(entry);

    public bool CanRead(ContentEntry entry) => program?.Index.AtPath(entry.Path) != null || IsCached(entry);

    public byte[] Read(ContentEntry entry)
    {
        if (program?.Index.AtPath(entry.Path) is { } own && !IsCached(entry)) return program.Read(own);
        try { return File.ReadAllBytes(CachedAt(entry.Hash)); }
        catch (IOException error)
        {
            throw new ContentException(
                "The file isn't on this device yet: load it with LoadAsync, or download it first.", entry.Path, cause: error);
        }
    }

    public async Task DownloadAsync(ContentEntry entry, Action<int>? received, CancellationToken cancel)
    {
        string unfinished = $"{CachedAt(entry.Hash)}.{Guid.NewGuid():N}";
        Directory.CreateDirectory(cacheFolder);
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        try
        {
            using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
            await using (var file = File.Create(unfinished))
            {
                silence.CancelAfter(patience);
                using var answer = await client.GetAsync(Locate(entry), HttpCompletionOption.ResponseHeadersRead, silence.Token);
                answer.EnsureSuccessStatusCode();
                await using var body = await answer.Content.ReadAsStreamAsync(silence.Token);
                var buffer = new byte[81920];
                for (int count; (count = await body.ReadAsync(buffer, silence.Token)) > 0;)
                {
                    silence.CancelAfter(patience);
                    hash.AppendData(buffer, 0, count);
                    await file.WriteAsync(buffer.AsMemory(0, count), cancel);
                    received?.Invoke(count);
                }
            }
            if (Convert.ToHexStringLower(hash.GetHashAndReset()) != entry.Hash)
                throw new ContentException("The downloaded file doesn't match the manifest. Try again later.", entry.Path);
            File.Move(unfinished, CachedAt(entry.Hash), overwrite: true);
        }
        catch (Exception error) when (error is HttpRequestException or IOException || IsSilence(error, cancel))
        {
            throw new ContentException($"The file can't be fetched from {Locate(entry)}: {error.Message}", entry.Path, cause: error);
        }
        finally { File.Delete(unfinished); }
    }

    async Task Open(CancellationToken cancel)
    {
        address = FillPlaceholders(template).TrimEnd('/');
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri)
            || uri.Scheme != Uri.UriSchemeHttps && !(uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback))
            throw new ContentException($"Content comes from https addresses only, not from {address}.");
        string kept = Path.Combine(cacheFolder,
            Convert.ToHexStringLower(SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(address))) + ".manifest");
        string text;
        try
        {
            text = await client.GetStringAsync($"{address}/{ContentManifest.FileName}", cancel);
            Index = ContentManifest.Read(text, $"{address}/{ContentManifest.FileName}");
            Directory.CreateDirectory(cacheFolder);
            string unfinished = $"{kept}.{Guid.NewGuid():N}";
            await File.WriteAllTextAsync(unfinished, text, cancel);
            File.Move(unfinished, kept, overwrite: true);
        }
        catch (Exception error) when (error is HttpRequestException || IsSilence(error, cancel))
        {
            // Without a network, use the manifest of an earlier run.
            if (!File.Exists(kept)) throw new ContentException($"The content at {address} can't be reached: {error.Message}", cause: error);
            EngineLog.Warning($"The content at {address} can't be reached, so the last known state is used: {error.Message}");
            Index = ContentManifest.Read(await File.ReadAllTextAsync(kept, cancel), kept);
        }
    }

    bool ComesWithProgram(ContentEntry entry) => copies.GetOrAdd((entry.Path, entry.Hash), _ =>
        program?.Index.AtPath(entry.Path) is { } own
            && (own == entry || own.Size == entry.Size && Convert.ToHexStringLower(SHA256.HashData(program.Read(own))) == entry.Hash));

    bool IsCached(ContentEntry entry) =>
        entry.Hash != "" && new FileInfo(CachedAt(entry.Hash)) is { Exists: true } file && file.Length == entry.Size;

    static bool IsSilence(Exception error, CancellationToken cancel) =>
        error is OperationCanceledException && !cancel.IsCancellationRequested;

    string CachedAt(string hash) => Path.Combine(cacheFolder, hash);

    static string FillPlaceholders(string text) => Placeholder().Replace(text, match =>
    {
        string name = match.Groups[1].Value;
        int dot = name.LastIndexOf('.');
        var type = TypeCatalogue.Find(dot < 0 ? name : name[..dot], typeof(object));
        const BindingFlags statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.FlattenHierarchy;
        object? value = type.GetProperty(name[(dot + 1)..], statics)?.GetValue(null)
            ?? type.GetField(name[(dot + 1)..], statics)?.GetValue(null);
        return value?.ToString() ?? throw new ContentException($"The content address {text} needs a value for {name}, but there is none.");
    });

    [GeneratedRegex(@"\{([\w.]+)\}")]
    private static partial Regex Placeholder();
}

/// <summary>A download in progress. Its figures can be read every frame.</summary>
public sealed class ContentDownload
{
    /// <summary>Web servers answer about this many parallel requests without holding any back.</summary>
    const int AtOnce = 6;

    long downloaded;

    internal ContentDownload(IContentSource source, IReadOnlyCollection<ContentEntry> files, CancellationToken cancel)
    {
        TotalBytes = files.Sum(f => f.Size);
        Completion = files.Count == 0 ? Task.CompletedTask : Run(source, files, cancel);
    }

    public long TotalBytes { get; }

    public long DownloadedBytes => Math.Min(Interlocked.Read(ref downloaded), TotalBytes);

    /// <summary>From 0 to 1.</summary>
    public float Fraction => TotalBytes == 0 ? IsDone ? 1 : 0 : (float)DownloadedBytes / TotalBytes;

    public bool IsDone => Completion.IsCompleted;

    public bool HasSucceeded => Completion.IsCompletedSuccessfully;

    /// <summary>Completes with the download, or fails with its first error.</summary>
    public Task Completion { get; }

    Task Run(IContentSource source, IReadOnlyCollection<ContentEntry> files, CancellationToken cancel) =>
        Parallel.ForEachAsync(files, new ParallelOptions { MaxDegreeOfParallelism = AtOnce, CancellationToken = cancel },
            async (file, stop) => await source.DownloadAsync(file, bytes => Interlocked.Add(ref downloaded, bytes), stop));
}
