namespace Engine;

/// <summary>A running download. Its figures may be read every frame.</summary>
public sealed class ContentDownload
{
    /// <summary>Web servers answer about this many requests side by side without holding any back.</summary>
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

    /// <summary>Ends with the download; it fails with the first failure.</summary>
    public Task Completion { get; }

    Task Run(IContentSource source, IReadOnlyCollection<ContentEntry> files, CancellationToken cancel) =>
        Parallel.ForEachAsync(files, new ParallelOptions { MaxDegreeOfParallelism = AtOnce, CancellationToken = cancel },
            async (file, stop) => await source.DownloadAsync(file, bytes => Interlocked.Add(ref downloaded, bytes), stop));
}
