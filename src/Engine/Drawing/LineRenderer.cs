using System.Numerics;

namespace Engine;

/// <summary>A line through points, with a width and colour that change from its start to its end.</summary>
public sealed class LineRenderer : Visual
{
    readonly Ribbon ribbon = new();

    /// <summary>In world units.</summary>
    public float StartWidth = 0.1f, EndWidth = 0.1f;

    /// <summary>Multiplied by the visual's own colour.</summary>
    public Color StartColor = Color.White, EndColor = Color.White;

    /// <summary>Whether the points are in world space rather than the object's.</summary>
    public bool UsesWorldSpace;

    /// <summary>Joins the last point to the first.</summary>
    public bool IsLoop;

    public List<Vector3> Points = [];

    protected internal override void Paint(Painter painter)
    {
        if (Points.Count < 2) return;
        if (UsesWorldSpace) painter.Enter(Matrix4x4.Identity);
        int count = Points.Count + (IsLoop ? 1 : 0);
        float edge = 1 / painter.PixelsPerUnit;
        ribbon.Begin(count);
        for (int i = 0; i < count; i++)
        {
            float share = i / (count - 1f);
            var color = Color.Lerp(StartColor, EndColor, share) * Color;
            color.a *= painter.Opacity;
            var before = At(i - 1);
            var after = At(i + 1);
            var here = At(i);
            var way = Direction(after - before);
            // At a bend the band is mitred, and the mitre is longer than the band is wide.
            float slant = Vector2.Dot(way, Direction(here == before ? after - here : here - before));
            ribbon.Set(i, here, new(-way.Y, way.X), (StartWidth + (EndWidth - StartWidth) * share) / Math.Max(slant, 0.4f), edge, color);
        }
        painter.DrawRibbon(ribbon, Material);
    }

    static Vector2 Direction(Vector2 way) => way.LengthSquared() < 1e-12f ? Vector2.UnitX : Vector2.Normalize(way);

    /// <summary>The point at an index. Beyond the ends it is the end point itself, or wraps around in a loop.</summary>
    Vector2 At(int index)
    {
        if (IsLoop) index = (index + Points.Count) % Points.Count;
        var point = Points[Math.Clamp(index, 0, Points.Count - 1)];
        return new(point.X, point.Y);
    }
}
