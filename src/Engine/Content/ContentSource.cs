namespace Engine;

/// <summary>Where content comes from: a folder or a web address.</summary>
interface IContentSource
{
    /// <summary>Where it is, for messages.</summary>
    string Place { get; }

    /// <summary>The available content; null until <see cref="OpenAsync"/> has found it.</summary>
    ContentIndex? Index { get; }

    /// <exception cref="ContentException">The content can't be reached, and none of it is on this device.</exception>
    Task OpenAsync(CancellationToken cancel);

    string Locate(ContentEntry entry);

    bool IsOnDevice(ContentEntry entry);

    /// <summary>Whether <see cref="Read"/> returns anything, even an older version of the file.</summary>
    bool CanRead(ContentEntry entry);

    /// <exception cref="ContentException">The file isn't on this device.</exception>
    byte[] Read(ContentEntry entry);

    /// <param name="received">Called with the size in bytes of each piece of the file as it arrives.</param>
    Task DownloadAsync(ContentEntry entry, Action<int>? received, CancellationToken cancel);
}

/// <summary>Content in a local folder.</summary>
sealed class FolderSource(string folder) : IContentSource
{
    /// <summary>Notes for content authors lie beside the content but aren't part of it.</summary>
    const string NotesEnding = ".md";

    /// <summary>A top-level folder with a file of this name isn't part of the content: something else reads it.</summary>
    const string ApartMark = ".apart";

    readonly Lazy<ContentIndex> index = new(() => Scan(folder));

    public string Place => folder;

    public ContentIndex Index => index.Value;

    public Task OpenAsync(CancellationToken cancel) => Task.CompletedTask;

    public string Locate(ContentEntry entry) => Path.Combine(folder, entry.Path);

    public bool IsOnDevice(ContentEntry entry) => true;

    public bool CanRead(ContentEntry entry) => true;

    public byte[] Read(ContentEntry entry)
    {
        try { return File.ReadAllBytes(Locate(entry)); }
        catch (IOException error) { throw new ContentException($"The file can't be read: {error.Message}", entry.Path, cause: error); }
    }

    public Task DownloadAsync(ContentEntry entry, Action<int>? received, CancellationToken cancel) => Task.CompletedTask;

    static ContentIndex Scan(string folder)
    {
        if (!Directory.Exists(folder)) throw new ContentException($"There is no content folder {folder}.");
        var root = new DirectoryInfo(folder);
        var own = root.EnumerateDirectories().Where(below => !File.Exists(Path.Combine(below.FullName, ApartMark)));
        var all = root.EnumerateFiles().Concat(own.SelectMany(below => below.EnumerateFiles("*", SearchOption.AllDirectories)));
        var files = all.Where(f => !f.Name.StartsWith('.') && f.Extension != NotesEnding);
        string PathOf(FileInfo file) => Path.GetRelativePath(folder, file.FullName).Replace('\\', '/');
        var found = new ContentIndex(files.Select(file => new ContentEntry(PathOf(file), file.Length, "", [])));
        foreach (var entry in found.Entries)
            if (entry.Path == ContentIndex.FileName || entry.Path.EndsWith("/" + ContentIndex.FileName, StringComparison.Ordinal))
                found.Add(entry.Path, File.ReadAllText(Path.Combine(folder, entry.Path)));
        return found;
    }
}
