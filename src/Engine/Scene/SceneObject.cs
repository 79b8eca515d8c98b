namespace Engine;

/// <summary>
/// A named object in the scene tree. Its components define what it is and does, and its <see cref="Transform"/> where it is.
/// </summary>
public sealed class SceneObject : EngineObject
{
    /// <summary>Creates an active object at the root of the current scene.</summary>
    public SceneObject(string name, SceneObject? parent = null, bool isInterface = false) : this(name, isInterface, isLive: true)
    {
        if (parent != null) Transform.SetParent(parent.Transform, keepWorldPlacement: false);
        else Scenes.Current.Add(this);
    }

    internal SceneObject(string name, bool isInterface, bool isLive)
    {
        Name = name;
        IsLive = isLive;
        Transform = isInterface ? new RectTransform(this) : new Transform(this);
    }

    public override string Name { get; set; } = "";

    /// <summary>A name by which code can find this object, for instance "MainCamera".</summary>
    public string Tag { get; set; } = "";

    /// <summary>Cameras choose the layers that they show.</summary>
    public Layer Layer { get; set; } = Layer.Default;

    public Transform Transform { get; }

    public RectTransform? Rect => Transform as RectTransform;

    /// <summary>The scene that contains this object; null for templates, which never wake.</summary>
    public Scene? Scene { get; internal set; }

    /// <summary>False in a template: its components never wake, and copies of it are used instead.</summary>
    internal bool IsLive { get; private set; }

    private protected override void DestroyNow()
    {
        if (IsDestroyed) return;
        SetActive(false);
        EndTree(this);
        Transform.Detach();
        Scene?.Remove(this);
    }

    static void EndTree(SceneObject at)
    {
        for (int i = 0; i < at.components.Count; i++) ComponentLife.End(at.components[i]);
        for (int i = 0; i < at.Transform.ChildCount; i++) EndTree(at.Transform.GetChild(i).Object);
        at.IsDestroyed = true;
    }

    /// <summary>The object's own setting; <see cref="ActiveInHierarchy"/> tells whether it is really active.</summary>
    public bool ActiveSelf { get; private set; } = true;

    /// <summary>True when this object and all its ancestors are active, and it is part of a scene.</summary>
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>Activates or deactivates the object; wake, enable and disable callbacks run during this call.</summary>
    public void SetActive(bool active)
    {
        if (IsDestroyed || ActiveSelf == active) return;
        ActiveSelf = active;
        Transform.Parent?.ChildrenChanged();
        RefreshActivity();
    }

    /// <summary>Updates the active state from this object down, after it was switched or moved in the tree.</summary>
    internal void RefreshActivity()
    {
        if (!IsLive) return;
        bool isOn = ActiveSelf && (Transform.Parent is { } parent ? parent.Object.ActiveInHierarchy : Scene != null);
        if (isOn == ActiveInHierarchy) return;
        MarkActivity(this, isOn);
        ComponentLife.RefreshTree(this);
    }

    static void MarkActivity(SceneObject at, bool isOn)
    {
        at.ActiveInHierarchy = isOn;
        for (int i = 0; i < at.Transform.ChildCount; i++)
        {
            var child = at.Transform.GetChild(i).Object;
            bool childIsOn = isOn && child.ActiveSelf;
            if (childIsOn != child.ActiveInHierarchy) MarkActivity(child, childIsOn);
        }
    }

    readonly List<Component> components = [];

    public IReadOnlyList<Component> Components => components;

    public T AddComponent<T>() where T : Component, new() => (T)Attach(new T());

    public Component AddComponent(Type type)
    {
        if (!typeof(Component).IsAssignableFrom(type) || type.IsAbstract)
            throw new ArgumentException($"{type.Name} can't be added to \"{Name}\": it is no concrete component class.", nameof(type));
        return Attach((Component)Activator.CreateInstance(type, nonPublic: true)!);
    }

    /// <summary>Adds a component that was created elsewhere; it wakes during this call if the object is active.</summary>
    internal Component Attach(Component component)
    {
        if (IsDestroyed) throw new InvalidOperationException($"\"{Name}\" is destroyed and takes no more components.");
        component.Object = this;
        components.Add(component);
        if (IsLive && ActiveInHierarchy) ComponentLife.Refresh(component);
        return component;
    }

    internal void RemoveComponent(Component component)
    {
        if (component.IsDestroyed) return;
        ComponentLife.End(component);
        components.Remove(component);
    }

    /// <summary>The first component that is a <typeparamref name="T"/>: a class or an interface.</summary>
    public T? GetComponent<T>() where T : class
    {
        for (int i = 0; i < components.Count; i++)
            if (components[i] is T found && !components[i].IsDestroyed) return found;
        return null;
    }

    public Component? GetComponent(Type type) => components.Find(c => type.IsInstanceOfType(c) && !c.IsDestroyed);

    public List<T> GetComponents<T>() where T : class => [.. components.OfType<T>()];

    /// <summary>Searches this object, then its descendants, depth first in sibling order.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return null;
        if (GetComponent<T>() is { } own) return own;
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).Object.GetComponentInChildren<T>(includeInactive) is { } found) return found;
        return null;
    }

    public List<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        CollectInChildren(found, includeInactive);
        return found;
    }

    void CollectInChildren<T>(List<T> found, bool includeInactive) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return;
        foreach (var component in components)
            if (component is T match) found.Add(match);
        for (int i = 0; i < Transform.ChildCount; i++) Transform.GetChild(i).Object.CollectInChildren(found, includeInactive);
    }

    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class
    {
        for (var at = this; at != null; at = at.Transform.Parent?.Object)
            if ((includeInactive || at.ActiveInHierarchy) && at.GetComponent<T>() is { } found) return found;
        return null;
    }

    /// <summary>
    /// Copies this object, from a template or a scene, with all its descendants. References among the copied objects point to the copies;
    /// all others stay as they are. The copy keeps its local placement, becomes the last of its siblings, and its name ends in "(Clone)".
    /// Its components wake once everything is in place.
    /// </summary>
    /// <param name="parent">Null puts it at the root of the current scene.</param>
    /// <param name="inactive">True leaves it inactive, so that none of its components wakes yet.</param>
    public SceneObject Instantiate(SceneObject? parent = null, bool inactive = false)
    {
        var copy = CopyTree(out _);
        copy.Name += "(Clone)";
        if (inactive) copy.ActiveSelf = false;
        copy.Enliven();
        if (parent is null) Scenes.Current.Add(copy);
        else copy.Transform.SetParent(parent.Transform, keepWorldPlacement: false);
        return copy;
    }

    /// <summary>A copy outside all scenes that isn't live yet.</summary>
    /// <param name="copier">Maps objects of the original to those of the copy.</param>
    internal SceneObject CopyTree(out ValueCopier copier)
    {
        if (IsDestroyed) throw new InvalidOperationException($"\"{Name}\" is destroyed and can't be copied.");
        copier = new ValueCopier();
        var components = new List<(Component From, Component To)>();
        var copy = CopyObjects(this, copier, components);
        foreach (var (from, to) in components) copier.CopyMembers(from, to);
        return copy;
    }

    static SceneObject CopyObjects(SceneObject from, ValueCopier copier, List<(Component, Component)> components)
    {
        var to = new SceneObject(from.Name, from.Transform is RectTransform, isLive: false)
        {
            Tag = from.Tag,
            Layer = from.Layer,
            ActiveSelf = from.ActiveSelf,
        };
        to.Transform.CopyPlacementFrom(from.Transform);
        copier.Add(from, to);
        foreach (var component in from.components)
        {
            var copied = to.Attach((Component)Activator.CreateInstance(component.GetType(), nonPublic: true)!);
            copier.Add(component, copied);
            components.Add((component, copied));
        }
        foreach (var child in from.Transform.Children)
            CopyObjects(child.Object, copier, components).Transform.HangBelow(to.Transform);
        return to;
    }

    void Enliven()
    {
        IsLive = true;
        foreach (var child in Transform.Children) child.Object.Enliven();
    }
}
