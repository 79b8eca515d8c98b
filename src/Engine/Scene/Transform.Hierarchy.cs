using System.Numerics;

namespace Engine;

public partial class Transform
{
    readonly List<Transform> children = [];

    public Transform? Parent { get; private set; }

    public int ChildCount => children.Count;

    public Transform GetChild(int index) => children[index];

    public IReadOnlyList<Transform> Children => children;

    /// <summary>A child by name, or by a path of names such as "Panel/Title"; null when there is none.</summary>
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
        {
            at = at.children.Find(c => c.Object.Name == name);
            if (at is null) return null;
        }
        return at;
    }

    public int SiblingIndex
    {
        get => Parent is null ? Object.Scene?.IndexOf(Object) ?? 0 : Parent.children.IndexOf(this);
        set
        {
            if (Parent is null) { Object.Scene?.Move(Object, value); return; }
            Parent.children.Remove(this);
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
            Parent.ChildrenChanged();
        }
    }

    public void SetAsFirstSibling() => SiblingIndex = 0;

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    /// <summary>Moves the object below another, or to the root of the scene.</summary>
    /// <param name="keepWorldPlacement">True keeps it where it is on the screen, false keeps its local placement.</param>
    public void SetParent(Transform? parent, bool keepWorldPlacement = true)
    {
        if (ReferenceEquals(parent, Parent) && (parent != null || Object.Scene != null)) return;
        for (var at = parent; at != null; at = at.Parent)
            if (at == this) throw new ArgumentException($"\"{Object.Name}\" can't be moved below itself.", nameof(parent));
        var world = LocalToWorld;
        var wasIn = Object.Scene;
        if (Parent is null) wasIn?.Remove(Object);
        Detach();
        if (parent is null)
        {
            if (keepWorldPlacement) PlaceLike(world, Matrix4x4.Identity);
            Object.Scene = null;
            if (Object.IsLive) (wasIn ?? Scenes.Current).Add(Object);
            return;
        }
        Parent = parent;
        parent.children.Add(this);
        isWorldKnown = true;            // forces the news down the tree
        Invalidate();
        if (keepWorldPlacement) PlaceLike(world, parent.LocalToWorld);
        ParentChanged();
        if (parent.Object.Scene is { } scene && scene != Object.Scene) scene.Adopt(Object);
        parent.ChildrenChanged();
        Object.RefreshActivity();
    }

    /// <summary>Hangs a new object that doesn't live yet below another, with its local placement as it is.</summary>
    internal void HangBelow(Transform parent)
    {
        Parent = parent;
        parent.children.Add(this);
        isWorldKnown = true;
        Invalidate();
    }

    internal void Detach()
    {
        if (Parent is null) return;
        var former = Parent;
        former.children.Remove(this);
        Parent = null;
        isWorldKnown = true;
        Invalidate();
        former.ChildrenChanged();
    }

    /// <summary>Called when the object came below another parent; the size of a rectangle may follow the new one's.</summary>
    internal virtual void ParentChanged() { }

    /// <summary>
    /// Called when children came, went, changed places or were switched on or off; rectangles lay their children out again.
    /// </summary>
    internal virtual void ChildrenChanged() { }

    void PlaceLike(Matrix4x4 world, Matrix4x4 parent)
    {
        if (!Matrix4x4.Invert(parent, out var inverse)) return;
        var local = world * inverse;
        LocalPosition = local.Translation;
        if (!Matrix4x4.Decompose(local, out var scale, out var turn, out _)) return;
        LocalScale = scale;
        // Everything stands in the plane of the screen but for mirrored pictures, which turn by 180 around y.
        bool mirrored = Vector3.Transform(Vector3.UnitZ, turn).Z < 0;
        var across = Vector3.Transform(Vector3.UnitX, turn);
        float angle = MathF.Atan2(across.Y, mirrored ? -across.X : across.X) * (180f / MathF.PI);
        LocalAngles = mirrored ? new(0, 180, -angle) : new(0, 0, angle);
    }
}
