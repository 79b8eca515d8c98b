namespace Engine;

/// <summary>Opens all content through the loaders that the game uses, and finds every fault at once.</summary>
public static class ContentCheck
{
    /// <summary>
    /// Checks the open content: that everything loads, every reference and key leads somewhere, and every field that needs a value
    /// has one; then runs the game's own checks. Each fault names its file and line, and how to mend it.
    /// </summary>
    public static IReadOnlyList<ContentException> Run()
    {
        var faults = new List<ContentException>();
        ContentPlaces.Begin();
        try
        {
            ContentCatalogue.Reload();
            var loaded = new List<object>();    // held, so that each is looked at as it was loaded
            foreach (var place in ContentCatalogue.FindAll(faults.Add))
                Collect(faults, () => loaded.Add(ContentCatalogue.Load(place)));
            foreach (var content in loaded) Collect(faults, () => faults.AddRange(MissingValues.Find(content)));
            foreach (var type in TypeCatalogue.ConcreteTypesOf<IContentCheck>())
                Collect(faults, () => faults.AddRange(((IContentCheck)Activator.CreateInstance(type, nonPublic: true)!).Check()));
        }
        finally
        {
            ContentPlaces.End();
            ContentCatalogue.Reload();
        }
        return [.. faults.SelectMany(f => f.Others.Prepend(f)).DistinctBy(f => (f.File, f.Line, f.Fault))
            .OrderBy(f => f.File, StringComparer.Ordinal).ThenBy(f => f.Line)];
    }

    /// <summary>All templates that load. What can't be loaded is reported by itself.</summary>
    public static IEnumerable<SceneObject> FindTemplates() => FindAll<SceneObject>();

    /// <summary>All content of a type, or of types derived from it, that loads.</summary>
    public static IEnumerable<T> FindAll<T>() where T : class
    {
        foreach (var place in ContentCatalogue.FindAll(static _ => { }))
        {
            if (!place.Loader.ContentType.IsAssignableFrom(typeof(T))) continue;
            object content;
            try { content = ContentCatalogue.Load(place); }
            catch (ContentException) { continue; }
            if (content is T found) yield return found;
        }
    }

    /// <summary>A fault of an authored object, with the place where it was written.</summary>
    public static ContentException FaultOf(object authored, string fault) => ContentPlaces.Of(authored)?.Fault(fault) ?? new(fault);

    static void Collect(List<ContentException> faults, Action look)
    {
        try { look(); }
        catch (ContentException fault) { faults.Add(fault); }
        catch (Exception error) { faults.Add(new($"{error.GetType().Name}: {error.Message}", cause: error)); }
    }
}
