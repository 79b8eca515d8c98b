namespace Engine;

/// <summary>Finds the objects that content refers to as <c>#Name</c>.</summary>
static class ObjectNames
{
    public static SceneObject RootOf(SceneObject at)
    {
        while (at.Transform.Parent is { } parent) at = parent.Object;
        return at;
    }

    /// <summary>
    /// Finds an object by name or path ("Panel/Title"), below the nearest object above <paramref name="at"/> that has one. So a name within
    /// a nested template refers to that template's own object, even if the template is used several times.
    /// </summary>
    /// <param name="preferred">Objects that take precedence over others of the same name.</param>
    /// <exception cref="ContentException">There is none: the message names the closest.</exception>
    public static SceneObject Find(SceneObject at, string name, IReadOnlySet<SceneObject>? preferred = null)
    {
        string first = name.Split('/')[0];
        if (preferred != null && Search(at, first, preferred) is { } own) return Follow(own, first, name);
        if (Search(at, first, null) is { } found) return Follow(found, first, name);
        throw new ContentException($"There is no object called {first} here.{NearestName.Suggest(first, Names(RootOf(at)))}");
    }

    static SceneObject Follow(SceneObject from, string first, string path) => first == path ? from
        : from.Transform.Find(path[(first.Length + 1)..])?.Object ?? throw new ContentException($"There is no object at \"{path}\".");

    static SceneObject? Search(SceneObject at, string name, IReadOnlySet<SceneObject>? among)
    {
        SceneObject? searched = null;
        for (var top = at; top != null; top = top.Transform.Parent?.Object)
        {
            if (FindBelow(top, name, searched, among) is { } found) return found;
            searched = top;
        }
        return null;
    }

    static SceneObject? FindBelow(SceneObject at, string name, SceneObject? except, IReadOnlySet<SceneObject>? among)
    {
        if (ReferenceEquals(at, except)) return null;
        if (at.Name == name && among?.Contains(at) != false) return at;
        foreach (var child in at.Transform.Children)
            if (FindBelow(child.Object, name, except, among) is { } found) return found;
        return null;
    }

    static IEnumerable<string> Names(SceneObject at) => at.Transform.Children.SelectMany(c => Names(c.Object)).Prepend(at.Name);
}
