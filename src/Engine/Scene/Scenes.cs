namespace Engine;

/// <summary>The loaded scenes, and searches through them in a fixed order: by scene, then root, then child.</summary>
public static class Scenes
{
    static readonly List<Scene> loaded = [];

    static Scenes() => Reset();

    /// <summary>Where new root objects go.</summary>
    public static Scene Current { get; private set; } = null!;

    /// <summary>Holds the objects that survive a change of scene.</summary>
    public static Scene Persistent { get; private set; } = null!;

    public static IReadOnlyList<Scene> Loaded => loaded;

    /// <summary>Replaces the current scene with an empty one; persistent objects stay.</summary>
    public static Scene Open(string name)
    {
        var previous = Current;
        Current = new Scene(name);
        loaded.Add(Current);
        loaded.Remove(previous);
        previous.Unload();
        return Current;
    }

    /// <summary>Moves a root object, with all its descendants, to the persistent scene, so that it survives scene changes.</summary>
    public static void KeepAcrossScenes(SceneObject root)
    {
        if (root.Transform.Parent != null)
            throw new ArgumentException($"\"{root.Name}\" is no root object; only those can be kept.", nameof(root));
        Persistent.Add(root);
    }

    /// <summary>The first component of a class (or interface) in all loaded scenes, then among persistent objects.</summary>
    public static T? Find<T>(bool includeInactive = false) where T : class
    {
        foreach (var scene in loaded)
            if (FindIn<T>(scene, includeInactive) is { } found) return found;
        return FindIn<T>(Persistent, includeInactive);
    }

    public static List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in loaded.Append(Persistent))
            foreach (var root in scene.Roots) found.AddRange(root.GetComponentsInChildren<T>(includeInactive));
        return found;
    }

    /// <summary>The first active object with this tag.</summary>
    public static SceneObject? FindTagged(string tag)
    {
        foreach (var scene in loaded.Append(Persistent))
            foreach (var root in scene.Roots)
                if (FindTagged(root, tag) is { } found) return found;
        return null;
    }

    static SceneObject? FindTagged(SceneObject at, string tag)
    {
        if (!at.ActiveInHierarchy) return null;
        if (at.Tag == tag) return at;
        for (int i = 0; i < at.Transform.ChildCount; i++)
            if (FindTagged(at.Transform.GetChild(i).Object, tag) is { } found) return found;
        return null;
    }

    static T? FindIn<T>(Scene scene, bool includeInactive) where T : class
    {
        foreach (var root in scene.Roots)
            if (root.GetComponentInChildren<T>(includeInactive) is { } found) return found;
        return null;
    }

    /// <summary>Discards every object, so that the next test or run starts with nothing.</summary>
    internal static void Reset()
    {
        foreach (var scene in loaded) scene.Unload();
        Persistent?.Unload();
        loaded.Clear();
        Persistent = new Scene("Persistent");
        Current = new Scene("Empty");
        loaded.Add(Current);
    }
}

/// <summary>A set of root objects that are loaded and unloaded together.</summary>
public sealed class Scene
{
    readonly List<SceneObject> roots = [];

    internal Scene(string name) => Name = name;

    public string Name { get; }

    public IReadOnlyList<SceneObject> Roots => roots;

    internal void Add(SceneObject root)
    {
        if (root.Scene == this && roots.Contains(root)) return;
        root.Scene?.Remove(root);
        roots.Add(root);
        Adopt(root);
        root.RefreshActivity();
    }

    internal void Remove(SceneObject root) => roots.Remove(root);

    internal void Adopt(SceneObject tree)
    {
        tree.Scene = this;
        for (int i = 0; i < tree.Transform.ChildCount; i++) Adopt(tree.Transform.GetChild(i).Object);
    }

    internal int IndexOf(SceneObject root) => roots.IndexOf(root);

    internal void Move(SceneObject root, int index)
    {
        if (!roots.Remove(root)) return;
        roots.Insert(Math.Clamp(index, 0, roots.Count), root);
    }

    internal void Unload()
    {
        while (roots.Count > 0) EngineObject.Destroy(roots[^1]);
    }
}
