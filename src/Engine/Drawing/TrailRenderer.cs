using System.Numerics;

namespace Engine;

/// <summary>Leaves a fading band behind its object as it moves.</summary>
public sealed class TrailRenderer : Visual
{
    readonly record struct Mark(Vector2 Place, double Time);

    readonly List<Mark> marks = [];
    readonly Ribbon ribbon = new();

    /// <summary>Seconds of game time until a point of the trail disappears.</summary>
    public float PointLifetime = 0.5f;

    /// <summary>In world units: at the object, and where the trail ends.</summary>
    public float StartWidth = 0.3f, EndWidth;

    public Color StartColor = Color.White, EndColor = Color.Clear;

    /// <summary>How far the object moves before it leaves another point.</summary>
    public float LeastDistance = 0.05f;

    /// <summary>Whether it leaves new points.</summary>
    public bool IsEmitting = true;

    /// <summary>Removes the trail, for instance before the object jumps to another place.</summary>
    public void Clear() => marks.Clear();

    protected internal override void OnDisable() => Clear();

    protected internal override void LateUpdate()
    {
        int gone = 0;
        while (gone < marks.Count && Clock.Time - marks[gone].Time > PointLifetime) gone++;
        if (gone > 0) marks.RemoveRange(0, gone);
        if (!IsEmitting) return;
        var place = Place;
        if (marks.Count == 0 || Vector2.DistanceSquared(marks[^1].Place, place) >= LeastDistance * LeastDistance)
            marks.Add(new(place, Clock.Time));
    }

    Vector2 Place
    {
        get
        {
            var place = Transform.Position;
            return new(place.X, place.Y);
        }
    }

    protected internal override void Paint(Painter painter)
    {
        var head = Place;
        // The trail reaches the object even if there is no point there yet.
        bool hasHead = IsEmitting && marks.Count > 0 && Vector2.DistanceSquared(marks[^1].Place, head) > 1e-6f;
        int count = marks.Count + (hasHead ? 1 : 0);
        if (count < 2) return;
        painter.Enter(Matrix4x4.Identity);
        float edge = 1 / painter.PixelsPerUnit;
        ribbon.Begin(count);
        for (int i = 0; i < count; i++)
        {
            var here = i < marks.Count ? marks[i].Place : head;
            float age = i < marks.Count ? (float)(Clock.Time - marks[i].Time) / Math.Max(PointLifetime, 1e-3f) : 0;
            var way = (i + 1 < marks.Count ? marks[i + 1].Place : hasHead ? head : here) - (i > 0 ? marks[i - 1].Place : here);
            way = way.LengthSquared() < 1e-12f ? Vector2.UnitX : Vector2.Normalize(way);
            var color = Color.Lerp(StartColor, EndColor, age) * Color;
            color.a *= painter.Opacity;
            ribbon.Set(i, here, new(-way.Y, way.X), StartWidth + (EndWidth - StartWidth) * Math.Clamp(age, 0, 1), edge, color);
        }
        painter.DrawRibbon(ribbon, Material);
    }
}
