using System.Numerics;

namespace Engine;

/// <summary>An axis-aligned rectangle with y pointing up: (<see cref="X"/>, <see cref="Y"/>) is its lower left corner.</summary>
public readonly record struct Rectangle(float X, float Y, float Width, float Height)
{
    public Rectangle(Vector2 min, Vector2 size) : this(min.X, min.Y, size.X, size.Y) { }

    public static Rectangle Between(Vector2 min, Vector2 max) => new(min, max - min);

    public static Rectangle Around(Vector2 centre, Vector2 size) => new(centre - size / 2, size);

    public float Left => X;
    public float Bottom => Y;
    public float Right => X + Width;
    public float Top => Y + Height;

    public Vector2 Min => new(X, Y);
    public Vector2 Max => new(X + Width, Y + Height);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);

    /// <summary>True if it has no area, or a size that is NaN.</summary>
    public bool IsEmpty => !(Width > 0 && Height > 0);

    public bool Contains(Vector2 point) => point.X >= X && point.Y >= Y && point.X < X + Width && point.Y < Y + Height;

    public bool Overlaps(Rectangle other) =>
        other.X < X + Width && X < other.X + other.Width && other.Y < Y + Height && Y < other.Y + other.Height;

    /// <summary>This rectangle, shrunk by these widths on the left, top, right and bottom.</summary>
    public Rectangle Inset(float left, float top, float right, float bottom) =>
        new(X + left, Y + bottom, Width - left - right, Height - top - bottom);

    /// <summary>This rectangle, grown by this width on every side.</summary>
    public Rectangle Inflate(float by) => new(X - by, Y - by, Width + 2 * by, Height + 2 * by);

    /// <summary>The smallest rectangle around both.</summary>
    public Rectangle Union(Rectangle other) => Between(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));

    /// <summary>The bounding box of this rectangle after a transformation.</summary>
    public Rectangle Transform(in Matrix4x4 matrix)
    {
        var a = Vector3.Transform(new(X, Y, 0), matrix);
        var b = Vector3.Transform(new(Right, Y, 0), matrix);
        var c = Vector3.Transform(new(X, Top, 0), matrix);
        var d = Vector3.Transform(new(Right, Top, 0), matrix);
        var min = Vector3.Min(Vector3.Min(a, b), Vector3.Min(c, d));
        var max = Vector3.Max(Vector3.Max(a, b), Vector3.Max(c, d));
        return new(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }
}
