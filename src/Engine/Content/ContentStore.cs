using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Loads content from one source and keeps what is in use.</summary>
sealed class ContentStore(IContentSource source)
{
    /// <summary>Guards all content that may refer to other content: only one thread at a time follows references.</summary>
    readonly Lock references = new();
    readonly List<ContentPlace> begun = [], finished = [];
    readonly ConcurrentDictionary<(string Path, string Part, IContentLoader Loader), LoadedContent> loaded = new();
    readonly ConcurrentDictionary<(string Path, string Part), Lock> single = new();
    readonly ConcurrentDictionary<string, HashSet<string>> parts = new();
    readonly ConcurrentDictionary<string, WeakReference<object>> parsed = new();
    readonly ConditionalWeakTable<object, LoadedContent> owners = [];

    public IContentSource Source => source;

    public ContentIndex Index =>
        source.Index
            ?? throw new ContentException($"The content at {source.Place} isn't open yet: await ContentCatalogue.OpenAsync() first.");

    /// <summary>Content in use stays as it is; everything else is read again.</summary>
    public async Task OpenAsync(CancellationToken cancel)
    {
        var before = source.Index;
        await source.OpenAsync(cancel);
        if (source.Index == before) return;
        parts.Clear();
        parsed.Clear();
    }

    /// <param name="isUse">Whether the caller will release it; references within content keep it alive by themselves.</param>
    /// <exception cref="ContentException">There is no such content, it has another type, or it is faulty.</exception>
    public object Load(string key, Type asked, bool isUse)
    {
        var place = Find(key, asked) ?? throw Missing(key, asked);
        return Load(place, asked, isUse);
    }

    public object Load(ContentPlace place, Type asked, bool isUse)
    {
        var (known, content) = place.Loader.LoadsInBackground ? LoadSingle(place, asked) : LoadLinked(place, asked);
        object result = As(content, asked)
            ?? throw new ContentException($"{place.Address} is a {content.GetType().Name}, not a {asked.Name}.");
        if (isUse) lock (known) known.Hold(content);
        return result;
    }

    /// <summary>Ends one use of content. Returns false if it wasn't loaded from here, which is harmless.</summary>
    public bool Release(object content)
    {
        if (!owners.TryGetValue(content is Component component ? component.Object : content, out var known)) return false;
        lock (known) known.LetGo();
        return true;
    }

    public bool IsLoaded(ContentPlace place) => Known(place) != null;

    public bool IsComplete(object content) => !owners.TryGetValue(content, out var known) || known.IsReady;

    public ContentPlace? Find(string key, Type asked)
    {
        string address = Index.Resolve(key);
        foreach (var entry in Index.At(address))
            if (LoaderOf(entry, asked) is { } loader) return new(address, entry, "", loader);
        if (RawLoader.For(asked) is { } raw && (Index.AtPath(address) ?? Index.At(address).FirstOrDefault()) is { } any)
            return new(address, any, "", raw);
        int slash = address.LastIndexOf('/');
        if (slash < 0) return null;
        foreach (var entry in Index.At(address[..slash]))
            if (LoaderOf(entry, asked) is { } loader
                && (!source.IsOnDevice(entry) || PartsOf(entry, loader).Contains(address[(slash + 1)..])))
                return new(address, entry, address[(slash + 1)..], loader);
        return null;
    }

    /// <summary>The files at an address, or else those that may contain it as a part.</summary>
    public IReadOnlyList<ContentEntry> FilesOf(string address)
    {
        if (Index.At(address) is { Count: > 0 } files) return files;
        if (Index.AtPath(address) is { } file) return [file];
        int slash = address.LastIndexOf('/');
        return slash < 0 ? [] : Index.At(address[..slash]);
    }

    public HashSet<string> PartsOf(ContentEntry entry, IContentLoader loader) =>
        parts.GetOrAdd(entry.Path, _ => [.. loader.PartsOf(FileOf(new(Index.AddressOf(entry), entry, "", loader)))]);

    static IContentLoader? LoaderOf(ContentEntry entry, Type asked) =>
        ContentLoaders.Current.For(ContentLoaders.Current.EndingOf(entry.Path)).FirstOrDefault(l => ContentLoaders.Fits(l, asked));

    static object? As(object content, Type asked)
    {
        if (asked.IsInstanceOfType(content)) return content;
        return content is SceneObject template ? template.GetComponent(asked) : null;
    }

    (LoadedContent, object) LoadSingle(ContentPlace place, Type asked)
    {
        lock (single.GetOrAdd((place.Entry.Path, place.Part), _ => new()))
            return Known(place) ?? Make(place, asked);
    }

    (LoadedContent, object) LoadLinked(ContentPlace place, Type asked)
    {
        // Content in use is complete, so nobody has to wait for it while another thread reads ahead.
        if (Known(place) is ({ IsHeld: true }, _) inUse) return inUse;
        lock (references)
        {
            if (Known(place) is { } known) return known;
            // A second request before the object exists would wait for itself.
            if (begun.Contains(place))
                throw new ContentException($"{place.Address} contains itself: "
                    + $"{string.Join(" > ", begun.SkipWhile(p => p != place).Append(place).Select(p => p.Address))}.");
            begun.Add(place);
            int before = finished.Count;
            try
            {
                var made = Make(place, asked);
                finished.Add(place);
                return made;
            }
            catch
            {
                // Content loaded along the way may refer to this unfinished object, so it is loaded again on its next use.
                foreach (var other in finished.Skip(before)) loaded.TryRemove(KeyOf(other), out _);
                throw;
            }
            finally
            {
                begun.Remove(place);
                if (begun.Count == 0) finished.Clear();
            }
        }
    }

    (LoadedContent, object)? Known(ContentPlace place) =>
        loaded.TryGetValue(KeyOf(place), out var known) && known.Content is { } content ? (known, content) : null;

    (LoadedContent, object) Make(ContentPlace place, Type asked)
    {
        var key = KeyOf(place);
        LoadedContent? made = null;
        var file = FileOf(place);
        file.Announced = content => Keep(content, isReady: false);
        try
        {
            object content = place.Loader.Load(file, asked);
            if (made?.Content != content) Keep(content, isReady: true);
            made!.IsReady = true;
            return (made, content);
        }
        catch (Exception error)
        {
            loaded.TryRemove(key, out _);
            if (error is ContentException fault) throw fault.At(place.Entry.Path, 0);
            throw new ContentException($"It can't be loaded: {error.Message}", place.Entry.Path, cause: error);
        }

        void Keep(object content, bool isReady)
        {
            loaded[key] = made = new(content, isReady);
            owners.AddOrUpdate(content, made);
        }
    }

    static (string, string, IContentLoader) KeyOf(ContentPlace place) => (place.Entry.Path, place.Part, place.Loader);

    ContentFile FileOf(ContentPlace place) =>
        new(place.Address, place.Entry.Path, place.Part, () => source.Read(place.Entry)) { Parsed = parsed };

    ContentException Missing(string key, Type asked)
    {
        var others = Index.At(Index.Resolve(key));
        if (others.Count > 0 && RawLoader.For(asked) is null)
            return new($"{string.Join(" and ", others.Select(o => o.Path))} can't give a {asked.Name}.");
        return new($"There is no {asked.Name} at \"{key}\".{NearestName.Suggest(key, Index.Addresses)}");
    }
}

/// <summary>
/// A loaded piece of content. It is held until everyone who loaded it has released it; after that it lives as long as anything refers to
/// it, so that an address never has two objects at once.
/// </summary>
sealed class LoadedContent
{
    readonly WeakReference<object> known;
    object? held;
    int users;

    public LoadedContent(object content, bool isReady)
    {
        known = new(content);
        IsReady = isReady;
    }

    /// <summary>False while it is being filled in, when only content in the same cycle of references may refer to it.</summary>
    public bool IsReady { get; set; }

    public bool IsHeld => held != null && IsReady;

    public object? Content => known.TryGetTarget(out var content) && content is not EngineObject { IsDestroyed: true } ? content : null;

    public void Hold(object content)
    {
        held = content;
        users++;
    }

    public void LetGo()
    {
        if (users > 0 && --users == 0) held = null;
    }
}
