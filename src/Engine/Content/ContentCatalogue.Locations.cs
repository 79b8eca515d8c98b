namespace Engine;

public static partial class ContentCatalogue
{
    /// <summary>Makes sure that the catalogue itself is here. Only content from the web needs it, before anything is loaded without waiting.</summary>
    public static Task OpenAsync(CancellationToken cancel = default) => Store.Source.OpenAsync(cancel);

    /// <summary>
    /// What keys, addresses and labels mean, in the order in which they are given and each thing once. Unknown ones mean
    /// nothing.
    /// </summary>
    public static async Task<IReadOnlyList<ContentLocation>> FindLocationsAsync(IEnumerable<string> keysAndLabels, Type? type = null, CancellationToken cancel = default)
    {
        var from = Store;
        if (from.Source.Index is null) await from.Source.OpenAsync(cancel);
        var found = new List<ContentLocation>();
        var seen = new HashSet<string>();
        foreach (var address in keysAndLabels.SelectMany(from.Index.Find))
        {
            if (!seen.Add(address) || from.Find(address, type ?? typeof(object)) is not { } place) continue;
            found.Add(new(address, from.Source.Locate(place.Entry), place.Loader.ContentType));
        }
        return found;
    }

    /// <inheritdoc cref="FindLocationsAsync(IEnumerable{string}, Type?, CancellationToken)"/>
    public static Task<IReadOnlyList<ContentLocation>> FindLocationsAsync(string keyOrLabel, Type? type = null, CancellationToken cancel = default) =>
        FindLocationsAsync([keyOrLabel], type, cancel);

    public static Task<T> LoadAsync<T>(ContentLocation location, CancellationToken cancel = default) where T : class => LoadAsync<T>(location.PrimaryKey, cancel);

    /// <summary>Bytes that are still to be fetched for these things and all that they refer to; 0 when all is here.</summary>
    public static async Task<long> FindDownloadSizeAsync(IEnumerable<ContentLocation> locations, CancellationToken cancel = default)
    {
        var from = Store;
        if (from.Source.Index is null) await from.Source.OpenAsync(cancel);
        return MissingFiles(from, EntriesOf(from, locations)).Sum(e => e.Size);
    }

    /// <summary>Fetches these things and all that they refer to. The answer tells how far it is.</summary>
    public static ContentDownload Download(IEnumerable<ContentLocation> locations, CancellationToken cancel = default)
    {
        var from = Store;
        return new(from.Source, MissingFiles(from, EntriesOf(from, locations)), cancel);
    }

    static IEnumerable<ContentEntry> EntriesOf(ContentStore from, IEnumerable<ContentLocation> locations) =>
        locations.SelectMany(l => from.FilesOf(l.PrimaryKey) is { Count: > 0 } files ? files : throw new ContentException($"{l.PrimaryKey} is not part of the content at {from.Source.Place}."));

    static List<ContentEntry> MissingFiles(ContentStore from, IEnumerable<ContentEntry> wanted)
    {
        var missing = new List<ContentEntry>();
        if (from.Source is FolderSource) return missing;
        var seen = new HashSet<string>();
        var next = new Stack<ContentEntry>(wanted);
        while (next.TryPop(out var entry))
        {
            if (!seen.Add(entry.Path)) continue;
            if (!from.Source.IsOnDevice(entry)) missing.Add(entry);
            foreach (var needed in entry.Needs)
                if (from.Index.AtPath(needed) is { } other) next.Push(other);
        }
        return missing;
    }
}
