using System.Numerics;

namespace Engine;

/// <summary>
/// Where an object stands: place, turn (degrees) and size relative to its parent, y upwards. World values are worked out
/// when they are asked for and kept until something above changes.
/// </summary>
public partial class Transform
{
    Vector3 localPosition, localAngles, localScale = Vector3.One;
    Matrix4x4 localToWorld;
    bool isWorldKnown;

    internal Transform(SceneObject owner) => Object = owner;

    public SceneObject Object { get; }

    /// <summary>Place relative to the parent's pivot.</summary>
    public virtual Vector3 LocalPosition
    {
        get => localPosition;
        set { if (localPosition != value) { localPosition = value; Invalidate(); } }
    }

    /// <summary>Turn in degrees around x, y and z; 180 around y mirrors a picture.</summary>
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

    /// <summary>Turn in the plane of the screen, in degrees counter-clockwise.</summary>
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

    /// <summary>World turn in the plane of the screen, in degrees counter-clockwise.</summary>
    public float Rotation
    {
        get
        {
            var matrix = LocalToWorld;
            return MathF.Atan2(matrix.M12, matrix.M11) * (180f / MathF.PI);
        }
        set => LocalRotation = Parent is null ? value : value - Parent.Rotation;
    }

    /// <summary>World size along the object's own axes; signs are lost.</summary>
    public Vector3 WorldScale
    {
        get
        {
            var m = LocalToWorld;
            return new(new Vector3(m.M11, m.M12, m.M13).Length(), new Vector3(m.M21, m.M22, m.M23).Length(), new Vector3(m.M31, m.M32, m.M33).Length());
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

    /// <summary>Forgets world values here and below. Where they are already forgotten, so are all below.</summary>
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
}
