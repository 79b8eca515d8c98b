using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// All content by address: a file's path without its extension, or a key that a <c>catalogue.json</c> gives it. Each address yields a
/// single object. Content is read from a folder, or downloaded from a web address as needed.
/// </summary>
public static class ContentCatalogue
{
    /// <summary>The label of files that the game parses itself, as text, whatever their extension suggests.</summary>
    const string PlainLabel = "Plain";

    /// <summary>Content in this folder always ships with the program, wherever the rest comes from.</summary>
    const string Resources = "resources/";

    static ContentStore? store, resources;
    static Func<IContentSource>? open, openResources;

    /// <summary>Where the content is; empty before <see cref="Open"/>.</summary>
    public static string Base { get; private set; } = "";

    /// <summary>The content folder on this device: the base, or for a web address the one that ships with the program.</summary>
    public static string LocalFolder { get; private set; } = "";

    static ContentStore Store => store ?? throw new ContentException("No content is open: call ContentCatalogue.Open first.");

    static ContentStore StoreOf(string key) => resources != null && key.StartsWith(Resources, StringComparison.Ordinal) ? resources : Store;

    /// <summary>Sets the folder or https address to load all content from, replacing any earlier one.</summary>
    /// <param name="address">
    /// A web address may contain placeholders such as {App.Versions.Current}: static members of the program's classes, read
    /// when content is first requested.
    /// </param>
    /// <param name="cacheFolder">Where downloaded files are kept; required for a web address.</param>
    /// <param name="programFolder">
    /// The content folder that ships with the program. With a web address it is used until
    /// <see cref="OpenAsync"/>, and always for "resources/…".
    /// </param>
    public static void Open(string address, string? cacheFolder = null, string? programFolder = null)
    {
        openResources = null;
        if (address.Contains("://"))
        {
            if (cacheFolder is null) throw new ArgumentException("Content from the web needs a folder to keep it in.", nameof(cacheFolder));
            FolderSource? Program() => programFolder is null ? null : new(Path.GetFullPath(programFolder));
            open = () => new WebSource(address, cacheFolder, Program());
            if (programFolder != null) openResources = () => Program()!;
        }
        else open = () => new FolderSource(Path.GetFullPath(address));
        Base = address;
        LocalFolder = address.Contains("://") ? programFolder ?? "" : address;
        Reload();
    }

    /// <summary>Drops all loaded content and rescans the files. Objects in use stay as they are.</summary>
    public static void Reload()
    {
        store = open is null ? null : new(open());
        resources = openResources is null ? null : new(openResources());
        instances.Clear();
        damaged.Clear();
    }

    /// <summary>Loads content that is on this device. Call <see cref="Release"/> when done with it.</summary>
    /// <typeparam name="T">
    /// The kind of content: a settings asset, a sprite, a template (<see cref="SceneObject"/>), a component of one … Any file can be loaded
    /// as text (string) or bytes (byte[]); if several differ only in their extension, include it in the key.
    /// </typeparam>
    /// <exception cref="ContentException">
    /// There is no such content, or it is faulty: the message names the file, the line and the fix.
    /// </exception>
    public static T Load<T>(string key) where T : class => (T)StoreOf(key).Load(key, typeof(T), isUse: true);

    /// <summary>Loads something that other content depends on; it lives as long as that content.</summary>
    internal static object Load(string key, Type type) => StoreOf(key).Load(key, type, isUse: false);

    /// <summary>False while content is still being filled in, when it must not be copied.</summary>
    internal static bool IsComplete(object content) => Store.IsComplete(content) && resources?.IsComplete(content) != false;

    /// <summary>Whether there is content of this type under the key.</summary>
    public static bool Has<T>(string key) where T : class => store != null && StoreOf(key).Find(key, typeof(T)) != null;

    /// <summary>
    /// Loads content, after downloading it and everything it refers to if necessary. Content that is already loaded is returned at once.
    /// </summary>
    /// <exception cref="ContentException">As for <see cref="Load{T}"/>, or it can't be downloaded.</exception>
    public static async Task<T> LoadAsync<T>(string key, CancellationToken cancel = default) where T : class
    {
        var from = StoreOf(key);
        if (from.Source.Index is null) await from.OpenAsync(cancel);
        var place = from.Find(key, typeof(T));
        if (place is null || !from.IsLoaded(place))
        {
            await Fetch(from, MissingFiles(from, from.FilesOf(from.Index.Resolve(key))), cancel);
            place = from.Find(key, typeof(T));
        }
        if (place is { Loader.LoadsInBackground: true } && !from.IsLoaded(place))
            return (T)await Background.Run(() => from.Load(place, typeof(T), isUse: true), cancel);
        return (T)from.Load(key, typeof(T), isUse: true);
    }

    /// <summary>If a download fails, but the program shipped with an older version of each file, those are used for this run.</summary>
    static async Task Fetch(ContentStore from, List<ContentEntry> missing, CancellationToken cancel)
    {
        if (missing.Count == 0) return;
        try { await new ContentDownload(from.Source, missing, cancel).Completion; }
        catch (ContentException fault) when (missing.TrueForAll(from.Source.CanRead))
        {
            EngineLog.Warning($"The program's own content is used instead. {fault.Message}");
        }
    }

    /// <summary>
    /// Loads templates on another thread, in the given order, and keeps them for good. Faults are left to whoever loads the templates
    /// later. Content from the web is skipped.
    /// </summary>
    public static void ReadAhead(params string[] templates)
    {
        if (store is not { Source: FolderSource } from) return;
        Background.Run(() =>
        {
            try { foreach (string key in templates) from.Load(key, typeof(SceneObject), isUse: true); }
            catch (ContentException) { }
        }).Forget();
    }

    /// <summary>Ends one use of content. Returns false if it wasn't loaded from here, which is harmless.</summary>
    public static bool Release(object? content) =>
        content is not null && (store?.Release(content) == true || resources?.Release(content) == true);

    /// <summary>The addresses of all files in a folder and its subfolders.</summary>
    internal static IEnumerable<string> AddressesIn(string folder) =>
        Store.Index.Entries.Where(entry => entry.Path.StartsWith(folder + "/", StringComparison.Ordinal)).Select(Store.Index.AddressOf);

    /// <summary>Everything that has a loader, listing the parts of a file separately. Files that can't be split are reported.</summary>
    internal static List<ContentPlace> FindAll(Action<ContentException> report)
    {
        var found = new List<ContentPlace>();
        var index = Store.Index;
        foreach (var entry in index.Entries)
        {
            if (Path.GetFileName(entry.Path) is ContentIndex.FileName or ContentManifest.FileName) continue;
            string address = index.AddressOf(entry);
            if (index.Labels.GetValueOrDefault(PlainLabel)?.Contains(address) == true) continue;
            foreach (var loader in ContentLoaders.Current.For(ContentLoaders.Current.EndingOf(entry.Path)))
            {
                try
                {
                    var parts = Store.PartsOf(entry, loader);
                    if (parts.Count == 0) found.Add(new(address, entry, "", loader));
                    else found.AddRange(parts.Select(part => new ContentPlace($"{address}/{part}", entry, part, loader)));
                }
                catch (ContentException fault) { report(fault.At(entry.Path, 0)); }
            }
        }
        foreach (var (name, address) in index.Keys.Concat(index.Labels.SelectMany(l => l.Value.Select(a => KeyValuePair.Create(l.Key, a)))))
            if (Store.Find(address, typeof(object)) is null)
                report(new(
                    $"{name} leads to \"{address}\", and there is nothing.{NearestName.Suggest(address, index.Addresses)}",
                    ContentIndex.FileName));
        return found;
    }

    internal static string Suggest(string address) => NearestName.Suggest(address, Store.Index.Addresses);

    internal static object Load(ContentPlace place) => Store.Load(place, place.Loader.ContentType, isUse: false);

    /// <summary>Unreadable files that have already been reported.</summary>
    static readonly ConcurrentDictionary<(string Key, Type Type), bool> damaged = new();

    /// <summary>
    /// Loads what a value in other content refers to; it lives as long as that content. A damaged picture or animator doesn't stop a screen
    /// from opening: it is reported, and a placeholder picture or no animator is used. The content check gets the exception instead.
    /// </summary>
    internal static object? LoadReferred(string key, Type type)
    {
        bool isReplaced = type == typeof(Sprite) || type == typeof(AnimatorController);
        if (!isReplaced || ContentPlaces.IsNoting) return Load(key, type);
        if (!damaged.ContainsKey((key, type)))
        {
            try { return Load(key, type); }
            catch (ContentException fault) when (fault.File != null)        // a reference to nothing is the author's mistake
            {
                if (damaged.TryAdd((key, type), true)) EngineLog.Error(fault.Message);
            }
        }
        return type == typeof(Sprite) ? MissingPicture.Sprite : null;
    }

    static readonly Dictionary<SceneObject, object> instances = [];

    /// <summary>
    /// Loads a template and adds a copy of it to <paramref name="parent"/>, or to the root of the scene. Its
    /// components wake during this call.
    /// </summary>
    public static async Task<SceneObject> InstantiateAsync(string key, SceneObject? parent = null, CancellationToken cancel = default)
    {
        var template = await LoadAsync<SceneObject>(key, cancel);
        ReleaseDestroyedInstances();
        var instance = template.Instantiate(parent);
        instances[instance] = template;
        return instance;
    }

    /// <summary>
    /// Destroys a copy made by <see cref="InstantiateAsync"/> and releases its template. Does nothing and
    /// returns false for any other object.
    /// </summary>
    public static bool ReleaseInstance(SceneObject? instance)
    {
        if (instance is null || !instances.Remove(instance, out var template)) return false;
        EngineObject.Destroy(instance);
        Release(template);
        return true;
    }

    static void ReleaseDestroyedInstances()
    {
        foreach (var (instance, template) in instances)
            if (instance.IsDestroyed && instances.Remove(instance)) Release(template);
    }

    /// <summary>
    /// Downloads the catalogue if necessary. Only content from the web needs this: until then, the content that ships with the program is
    /// used, and if there is none, nothing can be loaded synchronously.
    /// </summary>
    public static Task OpenAsync(CancellationToken cancel = default) => store?.OpenAsync(cancel) ?? Task.CompletedTask;

    /// <summary>Looks up keys, addresses and labels, in the given order and without duplicates. Unknown ones are skipped.</summary>
    public static async Task<IReadOnlyList<ContentLocation>> FindLocationsAsync(IEnumerable<string> keysAndLabels, Type? type = null,
        CancellationToken cancel = default)
    {
        var from = Store;
        if (from.Source.Index is null) await from.OpenAsync(cancel);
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
    public static Task<IReadOnlyList<ContentLocation>> FindLocationsAsync(string keyOrLabel, Type? type = null,
        CancellationToken cancel = default) =>
        FindLocationsAsync([keyOrLabel], type, cancel);

    public static Task<T> LoadAsync<T>(ContentLocation location, CancellationToken cancel = default) where T : class =>
        LoadAsync<T>(location.PrimaryKey, cancel);

    /// <summary>How many bytes are still to be downloaded for these locations and everything they refer to.</summary>
    public static async Task<long> FindDownloadSizeAsync(IEnumerable<ContentLocation> locations, CancellationToken cancel = default)
    {
        var from = Store;
        if (from.Source.Index is null) await from.OpenAsync(cancel);
        return MissingFiles(from, EntriesOf(from, locations)).Sum(e => e.Size);
    }

    /// <summary>Downloads these locations and everything they refer to. The result reports the progress.</summary>
    public static ContentDownload Download(IEnumerable<ContentLocation> locations, CancellationToken cancel = default)
    {
        var from = Store;
        return new(from.Source, MissingFiles(from, EntriesOf(from, locations)), cancel);
    }

    static IEnumerable<ContentEntry> EntriesOf(ContentStore from, IEnumerable<ContentLocation> locations) =>
        locations.SelectMany(l => from.FilesOf(l.PrimaryKey) is { Count: > 0 } files
            ? files
            : throw new ContentException($"{l.PrimaryKey} is not part of the content at {from.Source.Place}."));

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
