using System.Numerics;

namespace Engine;

/// <summary>
/// An object's position, rotation (in degrees) and scale relative to its parent, with y pointing up. World values are calculated on demand
/// and cached until the object or an ancestor changes.
/// </summary>
public class Transform
{
    Vector3 localPosition, localAngles, localScale = Vector3.One;
    Matrix4x4 localToWorld;
    bool isWorldKnown;

    internal Transform(SceneObject owner) => Object = owner;

    public SceneObject Object { get; }

    /// <summary>Position relative to the parent's pivot.</summary>
    public virtual Vector3 LocalPosition
    {
        get => localPosition;
        set { if (localPosition != value) { localPosition = value; Invalidate(); } }
    }

    /// <summary>Rotation in degrees around x, y and z; 180 around y mirrors a picture.</summary>
    public Vector3 LocalAngles
    {
        get => localAngles;
        set { if (localAngles != value) { localAngles = value; Invalidate(); } }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set { if (localScale != value) { localScale = value; Invalidate(); } }
    }

    /// <summary>Rotation in the plane of the screen, in degrees counter-clockwise.</summary>
    public float LocalRotation
    {
        get => localAngles.Z;
        set => LocalAngles = localAngles with { Z = value };
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent is null ? value : Parent.InverseTransformPoint(value);
    }

    /// <summary>World rotation in the plane of the screen, in degrees counter-clockwise.</summary>
    public float Rotation
    {
        get
        {
            var matrix = LocalToWorld;
            return MathF.Atan2(matrix.M12, matrix.M11) * (180f / MathF.PI);
        }
        set => LocalRotation = Parent is null ? value : value - Parent.Rotation;
    }

    /// <summary>World scale along the object's own axes; signs are lost.</summary>
    public Vector3 WorldScale
    {
        get
        {
            var m = LocalToWorld;
            return new(new Vector3(m.M11, m.M12, m.M13).Length(), new Vector3(m.M21, m.M22, m.M23).Length(),
                new Vector3(m.M31, m.M32, m.M33).Length());
        }
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            Layouts.Settle();
            if (isWorldKnown) return localToWorld;
            var local = LocalMatrix();
            localToWorld = Parent is null ? local : local * Parent.LocalToWorld;
            isWorldKnown = true;
            return localToWorld;
        }
    }

    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    public Vector3 InverseTransformPoint(Vector3 world) =>
        Matrix4x4.Invert(LocalToWorld, out var inverse) ? Vector3.Transform(world, inverse) : Vector3.Zero;

    Matrix4x4 LocalMatrix()
    {
        const float radians = MathF.PI / 180f;
        var matrix = Matrix4x4.CreateScale(localScale);
        if (localAngles.X != 0) matrix *= Matrix4x4.CreateRotationX(localAngles.X * radians);
        if (localAngles.Y != 0) matrix *= Matrix4x4.CreateRotationY(localAngles.Y * radians);
        if (localAngles.Z != 0) matrix *= Matrix4x4.CreateRotationZ(localAngles.Z * radians);
        matrix.Translation = LocalPosition;
        return matrix;
    }

    /// <summary>Clears the cached world values here and below. If they are already cleared here, they are cleared below too.</summary>
    internal void Invalidate()
    {
        if (!isWorldKnown) return;
        isWorldKnown = false;
        for (int i = 0; i < children.Count; i++) children[i].Invalidate();
    }

    internal virtual void CopyPlacementFrom(Transform source)
    {
        localPosition = source.localPosition;
        localAngles = source.localAngles;
        localScale = source.localScale;
        Invalidate();
    }

    readonly List<Transform> children = [];

    public Transform? Parent { get; private set; }

    public int ChildCount => children.Count;

    public Transform GetChild(int index) => children[index];

    public IReadOnlyList<Transform> Children => children;

    /// <summary>Finds a child by name, or by a path such as "Panel/Title"; null if there is none.</summary>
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

    /// <summary>Makes the object a child of another, or moves it to the root of the scene.</summary>
    /// <param name="keepWorldPlacement">True keeps it where it is on the screen, false keeps its local placement.</param>
    public void SetParent(Transform? parent, bool keepWorldPlacement = true)
    {
        if (ReferenceEquals(parent, Parent) && (parent != null || Object.Scene != null)) return;
        for (var at = parent; at != null; at = at.Parent)
            if (at == this) throw new ArgumentException($"\"{Object.Name}\" can't be moved below itself.", nameof(parent));
        var world = keepWorldPlacement ? LocalToWorld : default;       // reading it runs any pending layout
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
        isWorldKnown = true;            // so that Invalidate doesn't stop here
        Invalidate();
        if (keepWorldPlacement) PlaceLike(world, parent.LocalToWorld);
        ParentChanged();
        if (parent.Object.Scene is { } scene && scene != Object.Scene) scene.Adopt(Object);
        parent.ChildrenChanged();
        Object.RefreshActivity();
    }

    /// <summary>Attaches a new object that isn't live yet to a parent, keeping its local placement.</summary>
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

    /// <summary>Called after the object got another parent; a rectangle's size may depend on it.</summary>
    internal virtual void ParentChanged() { }

    /// <summary>
    /// Called after children were added, removed, reordered, activated or deactivated; rectangles then redo their layout.
    /// </summary>
    internal virtual void ChildrenChanged() { }

    void PlaceLike(Matrix4x4 world, Matrix4x4 parent)
    {
        if (!Matrix4x4.Invert(parent, out var inverse)) return;
        var local = world * inverse;
        LocalPosition = local.Translation;
        if (!Matrix4x4.Decompose(local, out var scale, out var turn, out _)) return;
        LocalScale = scale;
        // Everything lies in the plane of the screen except mirrored pictures, which are rotated by 180 around y.
        bool mirrored = Vector3.Transform(Vector3.UnitZ, turn).Z < 0;
        var across = Vector3.Transform(Vector3.UnitX, turn);
        float angle = MathF.Atan2(across.Y, mirrored ? -across.X : across.X) * (180f / MathF.PI);
        LocalAngles = mirrored ? new(0, 180, -angle) : new(0, 0, angle);
    }

    /// <summary>
    /// World rotation around x, y and z, each from 0 to below 360 degrees. Everything lies in the plane of the screen except mirrored
    /// objects, which are rotated by 180 around y: below those, rotation in the plane is reversed.
    /// </summary>
    public Vector3 Angles
    {
        get
        {
            var angles = localAngles;
            if (Parent?.Angles is { } above)
                angles = new(angles.X, angles.Y + above.Y, above.Z + (IsMirrored(above) ? -angles.Z : angles.Z));
            return new(Wrap(angles.X), Wrap(angles.Y), Wrap(angles.Z));
        }
        set
        {
            if (Parent?.Angles is { } above)
                value = new(value.X, value.Y - above.Y, IsMirrored(above) ? above.Z - value.Z : value.Z - above.Z);
            LocalAngles = value;
        }
    }

    static bool IsMirrored(Vector3 angles) => angles.Y is > 90 and < 270;

    static float Wrap(float degrees)
    {
        float rest = degrees % 360;
        return rest < 0 ? rest + 360 : rest;
    }
}
