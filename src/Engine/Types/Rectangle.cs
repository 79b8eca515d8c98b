using System.Numerics;

namespace Engine;

/// <summary>An upright rectangle with y going up: (<see cref="X"/>, <see cref="Y"/>) is its lower left corner.</summary>
public readonly record struct Rectangle(float X, float Y, float Width, float Height)
{
    public Rectangle(Vector2 min, Vector2 size) : this(min.X, min.Y, size.X, size.Y) { }

    public static Rectangle Between(Vector2 min, Vector2 max) => new(min, max - min);

    public Vector2 Min => new(X, Y);
    public Vector2 Max => new(X + Width, Y + Height);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);

    public bool Contains(Vector2 point) => point.X >= X && point.Y >= Y && point.X < X + Width && point.Y < Y + Height;

    public bool Overlaps(Rectangle other) => other.X < X + Width && X < other.X + other.Width && other.Y < Y + Height && Y < other.Y + other.Height;

    /// <summary>Smaller by these widths on its left, upper, right and lower side.</summary>
    public Rectangle Inset(float left, float top, float right, float bottom) => new(X + left, Y + bottom, Width - left - right, Height - top - bottom);
}
