namespace Engine;

/// <summary>A set of root objects that are loaded and dropped together.</summary>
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
