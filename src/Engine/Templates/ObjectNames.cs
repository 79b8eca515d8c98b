namespace Engine;

/// <summary>Finds the objects that content means by <c>#Name</c>.</summary>
static class ObjectNames
{
    public static SceneObject RootOf(SceneObject at)
    {
        while (at.Transform.Parent is { } parent) at = parent.Object;
        return at;
    }

    /// <summary>
    /// An object by name or path ("Panel/Title"): below the nearest object above <paramref name="at"/> that has one.
    /// So a name within a nested template means that template's own object, even when the template is used several times.
    /// </summary>
    /// <exception cref="ContentException">There is none: the message names the nearest.</exception>
    public static SceneObject Find(SceneObject at, string name)
    {
        string first = name.Split('/')[0];
        SceneObject? searched = null;
        for (var top = at; top != null; top = top.Transform.Parent?.Object)
        {
            if (FindBelow(top, first, except: searched) is { } found)
                return first == name ? found
                    : found.Transform.Find(name[(first.Length + 1)..])?.Object ?? throw new ContentException($"There is no object at \"{name}\".");
            searched = top;
        }
        throw new ContentException($"There is no object called {first} here.{NearestName.Suggest(first, Names(RootOf(at)))}");
    }

    static SceneObject? FindBelow(SceneObject at, string name, SceneObject? except)
    {
        if (ReferenceEquals(at, except)) return null;
        if (at.Name == name) return at;
        foreach (var child in at.Transform.Children)
            if (FindBelow(child.Object, name, except) is { } found) return found;
        return null;
    }

    static IEnumerable<string> Names(SceneObject at) => at.Transform.Children.SelectMany(c => Names(c.Object)).Prepend(at.Name);
}
