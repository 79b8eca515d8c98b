namespace Engine;

/// <summary>The loaders found in the type catalogue.</summary>
sealed class ContentLoaders
{
    static ContentLoaders? current;

    readonly IReadOnlyList<Type> types;
    readonly List<(string Ending, IContentLoader Loader)> byEnding;

    ContentLoaders()
    {
        types = TypeCatalogue.Types;
        byEnding = [.. TypeCatalogue.ConcreteTypesOf<IContentLoader>().Where(t => t != typeof(RawLoader))
            .Select(t => (IContentLoader)Activator.CreateInstance(t, nonPublic: true)!)
            .SelectMany(l => l.Endings.Select(e => (e, l)))
            .OrderByDescending(e => e.e.Length)];
    }

    /// <summary>Rebuilt when the program's classes change, as they do between tests.</summary>
    public static ContentLoaders Current
    {
        get
        {
            var known = Volatile.Read(ref current);
            if (known is null || !ReferenceEquals(known.types, TypeCatalogue.Types)) Volatile.Write(ref current, known = new());
            return known;
        }
    }

    /// <summary>The part of a file name that its address omits: the longest extension that has a loader, or else the last one.</summary>
    public string EndingOf(string path)
    {
        foreach (var (ending, _) in byEnding)
            if (path.EndsWith(ending, StringComparison.OrdinalIgnoreCase)) return path[^ending.Length..];
        return Path.GetExtension(path);
    }

    public IEnumerable<IContentLoader> For(string ending) =>
        byEnding.Where(e => e.Ending.Equals(ending, StringComparison.OrdinalIgnoreCase)).Select(e => e.Loader);

    /// <summary>Whether values of this type are written as content addresses.</summary>
    public bool Serve(Type type) => typeof(Component).IsAssignableFrom(type) || byEnding.Exists(e => Fits(e.Loader, type));

    public static bool Fits(IContentLoader loader, Type asked)
    {
        if (typeof(Component).IsAssignableFrom(asked)) return loader.ContentType == typeof(SceneObject);
        return asked.IsInterface || asked.IsAssignableFrom(loader.ContentType) || loader.ContentType.IsAssignableFrom(asked);
    }
}

/// <summary>
/// Loads one kind of content from files: pictures, sounds, templates … To add a kind, write a class that implements this and has a
/// parameterless constructor; the type catalogue finds it. Use <see cref="ContentLoader{T}"/> as a base.
/// </summary>
public interface IContentLoader
{
    /// <summary>The type that it loads. Requests for its base and derived types also come here.</summary>
    Type ContentType { get; }

    /// <summary>
    /// The file extensions that it reads, with the dot. The longest match wins: "a.animator.xml" goes to a loader for ".animator.xml"
    /// rather than one for ".xml". The address omits the whole match.
    /// </summary>
    IReadOnlyList<string> Endings { get; }

    /// <summary>
    /// Whether it can run on another thread while the game goes on: only if it loads no other content and touches no scene object.
    /// </summary>
    bool LoadsInBackground => false;

    /// <summary>Names the parts of a file that have addresses of their own: "settings/tiles/Red" is Red in settings/tiles.json.</summary>
    IEnumerable<string> PartsOf(ContentFile file) => [];

    /// <exception cref="ContentException">The file is faulty.</exception>
    object Load(ContentFile file, Type asked);
}

/// <summary>Base class for loaders of one type of content.</summary>
public abstract class ContentLoader<T>(params string[] endings) : IContentLoader where T : class
{
    public Type ContentType => typeof(T);

    public IReadOnlyList<string> Endings { get; } = endings;

    public virtual bool LoadsInBackground => false;

    public virtual IEnumerable<string> PartsOf(ContentFile file) => [];

    protected abstract T Load(ContentFile file);

    object IContentLoader.Load(ContentFile file, Type asked) => Load(file);
}

/// <summary>Loads any file as it is: scripts and tables as text, anything as bytes.</summary>
sealed class RawLoader : IContentLoader
{
    static readonly RawLoader text = new(typeof(string)), bytes = new(typeof(byte[]));

    RawLoader(Type type) => ContentType = type;

    public Type ContentType { get; }

    public IReadOnlyList<string> Endings => [];

    public bool LoadsInBackground => true;

    /// <summary>Null for types that need a loader of their own.</summary>
    public static RawLoader? For(Type asked) =>
        asked == typeof(string) ? text : asked == typeof(byte[]) || asked == typeof(object) ? bytes : null;

    public object Load(ContentFile file, Type asked) => ContentType == typeof(string) ? file.ReadText() : file.ReadBytes();
}
