namespace Engine;

/// <summary>
/// A named thing in the scene tree. What it is and does comes from its components; where it stands, from its
/// <see cref="Transform"/>.
/// </summary>
public sealed partial class SceneObject : EngineObject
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

    /// <summary>A word by which others find this object, for instance "MainCamera".</summary>
    public string Tag { get; set; } = "";

    /// <summary>Cameras choose the layers that they show.</summary>
    public Layer Layer { get; set; } = Layer.Default;

    public Transform Transform { get; }

    public RectTransform? Rect => Transform as RectTransform;

    /// <summary>The scene that holds this object; null for templates, which never wake.</summary>
    public Scene? Scene { get; internal set; }

    /// <summary>False within a template: its components never wake, and copies of it are made instead.</summary>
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
}
