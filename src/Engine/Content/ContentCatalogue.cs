namespace Engine;

/// <summary>
/// Everything authored, by address: a file's path without its ending, or a key that a <c>catalogue.json</c> gives it. One
/// address gives one object. The content lies in a folder, or at a web address from where it is fetched as needed.
/// </summary>
public static partial class ContentCatalogue
{
    /// <summary>What lies below this folder always comes with the program, wherever all other content comes from.</summary>
    const string Resources = "resources/";

    static ContentStore? store, resources;
    static Func<IContentSource>? open, openResources;

    /// <summary>Where the content is; empty before <see cref="Open"/>.</summary>
    public static string Base { get; private set; } = "";

    static ContentStore Store => store ?? throw new ContentException("No content is open: call ContentCatalogue.Open first.");

    static ContentStore StoreOf(string key) => resources != null && key.StartsWith(Resources, StringComparison.Ordinal) ? resources : Store;

    /// <summary>Chooses the folder or the https address that all content comes from, in place of an earlier one.</summary>
    /// <param name="address">
    /// A web address may hold placeholders such as {App.Versions.Current}: static texts of the program's classes, read when the
    /// content is first asked for.
    /// </param>
    /// <param name="cacheFolder">Where fetched files are kept; needed for a web address.</param>
    /// <param name="programFolder">The content folder that comes with the program; with a web address, only "resources/…" is read from it.</param>
    public static void Open(string address, string? cacheFolder = null, string? programFolder = null)
    {
        openResources = null;
        if (address.Contains("://"))
        {
            if (cacheFolder is null) throw new ArgumentException("Content from the web needs a folder to keep it in.", nameof(cacheFolder));
            open = () => new WebSource(address, cacheFolder);
            if (programFolder != null) openResources = () => new FolderSource(Path.GetFullPath(programFolder));
        }
        else open = () => new FolderSource(Path.GetFullPath(address));
        Base = address;
        Reload();
    }

    /// <summary>Forgets what was loaded and looks at the files anew. Objects in use stay as they are.</summary>
    public static void Reload()
    {
        store = open is null ? null : new(open());
        resources = openResources is null ? null : new(openResources());
        instances.Clear();
        damaged.Clear();
    }

    /// <summary>Loads content that is on this device. Whoever loads it calls <see cref="Release"/> when done with it.</summary>
    /// <typeparam name="T">
    /// What it is: a settings asset, a sprite, a template (<see cref="SceneObject"/>), a component of one … Any file can be had as
    /// a text (string) or as bytes (byte[]); where several differ in their ending only, write it.
    /// </typeparam>
    /// <exception cref="ContentException">There is nothing of that kind, or it has a fault: the message names file, line and cure.</exception>
    public static T Load<T>(string key) where T : class => (T)StoreOf(key).Load(key, typeof(T), isUse: true);

    /// <summary>Loads what other content needs; it lives as long as that content.</summary>
    internal static object Load(string key, Type type) => StoreOf(key).Load(key, type, isUse: false);

    /// <summary>False while content is still being filled, and so must not be copied.</summary>
    internal static bool IsComplete(object content) => Store.IsComplete(content) && resources?.IsComplete(content) != false;

    /// <summary>Whether something of that kind has this key.</summary>
    public static bool Has<T>(string key) where T : class => store != null && StoreOf(key).Find(key, typeof(T)) != null;

    /// <summary>Loads content and fetches it first, with all that it refers to, where that is needed. What is here already is given at once.</summary>
    /// <exception cref="ContentException">As for <see cref="Load{T}"/>, or it can't be fetched.</exception>
    public static async Task<T> LoadAsync<T>(string key, CancellationToken cancel = default) where T : class
    {
        var from = StoreOf(key);
        if (from.Source.Index is null) await from.Source.OpenAsync(cancel);
        var missing = MissingFiles(from, from.FilesOf(from.Index.Resolve(key)));
        if (missing.Count > 0) await new ContentDownload(from.Source, missing, cancel).Completion;
        var place = from.Find(key, typeof(T));
        if (place is { Loader.LoadsInBackground: true } && !from.IsLoaded(place)) return (T)await Background.Run(() => from.Load(place, typeof(T), isUse: true), cancel);
        return (T)from.Load(key, typeof(T), isUse: true);
    }

    /// <summary>Says that one user is done with content. False when it wasn't loaded from here, which is harmless.</summary>
    public static bool Release(object? content) => content is not null && (store?.Release(content) == true || resources?.Release(content) == true);
}
