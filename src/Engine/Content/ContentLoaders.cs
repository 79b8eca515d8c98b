namespace Engine;

/// <summary>The loaders that the catalogue of types knows.</summary>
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

    /// <summary>Made anew when the program's classes change, as they do between tests.</summary>
    public static ContentLoaders Current
    {
        get
        {
            var known = Volatile.Read(ref current);
            if (known is null || !ReferenceEquals(known.types, TypeCatalogue.Types)) Volatile.Write(ref current, known = new());
            return known;
        }
    }

    /// <summary>The part of a file's name that no address has: the longest ending with a loader, or else what follows the last point.</summary>
    public string EndingOf(string path)
    {
        foreach (var (ending, _) in byEnding)
            if (path.EndsWith(ending, StringComparison.OrdinalIgnoreCase)) return path[^ending.Length..];
        return Path.GetExtension(path);
    }

    public IEnumerable<IContentLoader> For(string ending) =>
        byEnding.Where(e => e.Ending.Equals(ending, StringComparison.OrdinalIgnoreCase)).Select(e => e.Loader);

    /// <summary>Whether values of this type are written as the address of content.</summary>
    public bool Serve(Type type) => typeof(Component).IsAssignableFrom(type) || byEnding.Exists(e => Fits(e.Loader, type));

    public static bool Fits(IContentLoader loader, Type asked)
    {
        if (typeof(Component).IsAssignableFrom(asked)) return loader.ContentType == typeof(SceneObject);
        return asked.IsInterface || asked.IsAssignableFrom(loader.ContentType) || loader.ContentType.IsAssignableFrom(asked);
    }
}
