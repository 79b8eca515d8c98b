using System.Collections;

namespace Engine;

/// <summary>Loads all content with the game's own loaders, and reports every fault at once.</summary>
public static class ContentCheck
{
    /// <summary>
    /// Checks the open content: that everything loads, every reference and key resolves, and every required field has a value; then runs
    /// the game's own checks. Each fault names its file and line, and how to fix it.
    /// </summary>
    public static IReadOnlyList<ContentException> Run()
    {
        var faults = new List<ContentException>();
        ContentPlaces.Begin();
        try
        {
            ContentCatalogue.Reload();
            var loaded = new List<object>();    // kept alive, so that each is checked as it was loaded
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

    /// <summary>All templates that load. The others are reported separately.</summary>
    public static IEnumerable<SceneObject> FindTemplates() => FindAll<SceneObject>();

    /// <summary>All content of a type, or of types derived from it, that can be loaded.</summary>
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

    /// <summary>All templates that others use as their base.</summary>
    public static IEnumerable<SceneObject> FindBases() =>
        FindTemplates().Select(template => ContentPlaces.Of(template)?.Member("base")?.Text).OfType<string>().Distinct()
            .Select(ContentCatalogue.Load<SceneObject>);

    /// <summary>Checks every value of a type that content writes as text, such as the id of a table row.</summary>
    /// <param name="findFault">Takes the value and its text, and returns what is wrong and how to fix it.</param>
    public static IEnumerable<ContentException> CheckTexts<T>(Func<T, string, string?> findFault) =>
        from written in ContentPlaces.Texts
        where written.Value is T
        let fault = findFault((T)written.Value, written.Place.Text!)
        where fault != null
        select written.Place.Fault(fault);

    /// <summary>A fault in an authored object, with the place where it was written.</summary>
    /// <param name="item">For a list, the index of the faulty item.</param>
    public static ContentException FaultOf(object authored, string fault, int item = -1) =>
        ContentPlaces.Of(authored) is { } place ? (place.Items.ElementAtOrDefault(item) ?? place).Fault(fault) : new(fault);

    static void Collect(List<ContentException> faults, Action look)
    {
        try { look(); }
        catch (ContentException fault) { faults.Add(fault); }
        catch (Exception error) { faults.Add(new($"{error.GetType().Name}: {error.Message}", cause: error)); }
    }
}

/// <summary>
/// One of the game's own checks, for instance that levels can be won or that stories reach their end. Write a class that implements this
/// and has a parameterless constructor; <see cref="ContentCheck"/> finds it.
/// </summary>
public interface IContentCheck
{
    /// <summary>Checks the open content and returns every fault, with its file if possible.</summary>
    IEnumerable<ContentException> Check();
}

/// <summary>
/// Finds required fields without a value, and lazy references to something that doesn't exist. A field is
/// required unless its type is nullable.
/// </summary>
static class MissingValues
{
    public static IEnumerable<ContentException> Find(object content) => content switch
    {
        SceneObject template => FindIn(template),
        SettingsAsset asset => FindIn(asset, asset.GetType().Name, new(ReferenceEqualityComparer.Instance), ContentPlaces.Of(asset), []),
        _ => [],
    };

    static IEnumerable<ContentException> FindIn(SceneObject template)
    {
        var offered = TemplateOffers.Of(template).Select(o => (o.Target, o.Field.ToLowerInvariant())).ToHashSet();
        template.CopyTree(out _);       // a template that can't be copied is of no use
        return Below(template).SelectMany(at => FindOn(at, at == template, offered));
    }

    static IEnumerable<ContentException> FindOn(SceneObject at, bool isRoot, HashSet<(EngineObject, string)> offered)
    {
        foreach (var component in at.Components)
            if (ContentPlaces.Of(component) is { } place)
                foreach (var fault in FindIn(component, component.GetType().Name, new(ReferenceEqualityComparer.Instance), place, offered))
                    yield return fault;
        if (isRoot || ContentPlaces.Of(at) is not { } use) yield break;
        foreach (var offer in TemplateOffers.Of(at))
            if (offer.Target is Component target && !offered.Contains((target, offer.Field.ToLowerInvariant()))
                && AuthoredMembers.Of(target.GetType()).Find(offer.Field) is { IsRequired: true } member && IsMissing(member.Get(target)))
                yield return use.Fault($"\"{at.Name}\" needs a value for {offer.Name}: write {offer.Name}=\"…\".");
    }

    static IEnumerable<ContentException> FindIn(object owner, string path, HashSet<object> seen, AuthoredNode? place,
        HashSet<(EngineObject, string)> offered)
    {
        if (!seen.Add(owner)) yield break;
        place = ContentPlaces.Of(owner) ?? place;
        foreach (var member in AuthoredMembers.Of(owner.GetType()).All)
        {
            var value = member.Get(owner);
            string name = $"{path}.{member.Name}";
            if (IsMissing(value))
            {
                if (member.IsRequired && !(owner is EngineObject target && offered.Contains((target, member.Name.ToLowerInvariant()))))
                    yield return Fault(place, $"{name} has no value. Write one; "
                        + "or declare it with a question mark if it may be missing, or [NotAuthored] if code sets it.");
            }
            else
                foreach (var fault in FindInValue(value!, name, seen, place, offered)) yield return fault;
        }
    }

    static IEnumerable<ContentException> FindInValue(object value, string path, HashSet<object> seen, AuthoredNode? place,
        HashSet<(EngineObject, string)> offered)
    {
        if (value is AssetReference { IsKeyValid: true } reference)
        {
            if (ContentCatalogue.Has<object>(reference.Address)) return [];
            string fault = $"{path} leads to \"{reference.Address}\", and there is nothing.{ContentCatalogue.Suggest(reference.Address)}";
            return [Fault(ContentPlaces.Of(reference) ?? place, fault)];
        }
        if (value is string or AuthoredEvent || value.GetType().IsPrimitive) return [];
        if (value is IDictionary map) value = map.Values;
        if (value is IEnumerable items)
            return items.Cast<object?>()
                .SelectMany((item, i) => item is null ? [] : FindInValue(item, $"{path}[{i}]", seen, place, offered));
        // Other content is checked separately. Authored records are those with a known place in a file.
        bool isOwn = value is SettingsAsset { Address: "" } || value is not (EngineObject or Transform);
        return isOwn && ContentPlaces.Of(value) != null ? FindIn(value, path, seen, place, offered) : [];
    }

    static bool IsMissing(object? value) => value is null or EngineObject { IsDestroyed: true };

    static ContentException Fault(AuthoredNode? place, string fault) => place?.Fault(fault) ?? new(fault);

    static IEnumerable<SceneObject> Below(SceneObject at) => at.Transform.Children.SelectMany(c => Below(c.Object)).Prepend(at);
}
