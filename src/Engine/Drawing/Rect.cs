using System.Numerics;

namespace Engine;

/// <summary>An upright rectangle with y upwards: <see cref="X"/> and <see cref="Y"/> are its lower left corner.</summary>
public record struct Rect(float X, float Y, float Width, float Height)
{
    public static Rect FromSides(float left, float bottom, float right, float top) => new(left, bottom, right - left, top - bottom);

    public static Rect Around(Vector2 centre, Vector2 size) => new(centre.X - size.X / 2, centre.Y - size.Y / 2, size.X, size.Y);

    public readonly float Left => X;
    public readonly float Bottom => Y;
    public readonly float Right => X + Width;
    public readonly float Top => Y + Height;
    public readonly Vector2 Center => new(X + Width / 2, Y + Height / 2);
    public readonly Vector2 Size => new(Width, Height);
    public readonly Vector2 Min => new(X, Y);
    public readonly Vector2 Max => new(X + Width, Y + Height);
    public readonly bool IsEmpty => !(Width > 0 && Height > 0);

    public readonly bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Top;

    public readonly bool Overlaps(Rect other) => other.X < Right && other.Right > X && other.Y < Top && other.Top > Y;

    public readonly Rect Union(Rect other) =>
        FromSides(Math.Min(X, other.X), Math.Min(Y, other.Y), Math.Max(Right, other.Right), Math.Max(Top, other.Top));

    /// <summary>Moves every side outwards, or inwards when negative.</summary>
    public readonly Rect Inflate(float by) => new(X - by, Y - by, Width + 2 * by, Height + 2 * by);

    /// <summary>The smallest upright rectangle around this one after a change of space.</summary>
    public readonly Rect Transform(in Matrix4x4 matrix)
    {
        var a = Vector3.Transform(new(X, Y, 0), matrix);
        var b = Vector3.Transform(new(Right, Y, 0), matrix);
        var c = Vector3.Transform(new(X, Top, 0), matrix);
        var d = Vector3.Transform(new(Right, Top, 0), matrix);
        var min = Vector3.Min(Vector3.Min(a, b), Vector3.Min(c, d));
        var max = Vector3.Max(Vector3.Max(a, b), Vector3.Max(c, d));
        return FromSides(min.X, min.Y, max.X, max.Y);
    }
}
