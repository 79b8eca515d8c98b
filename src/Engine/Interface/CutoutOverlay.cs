using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Covers its rectangle except for some holes. It blocks the pointer everywhere but in the holes, so that a lesson can leave just one
/// thing to press. Holes that touch share one outline.
/// </summary>
public sealed class CutoutOverlay : Graphic
{
    /// <summary>A line along the edge of the holes.</summary>
    public sealed class Rim
    {
        public Color Color = Color.White;
        public float Width;
    }

    readonly SKPaint paint = new() { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };

    /// <summary>Where the holes were when <see cref="outline"/> was made.</summary>
    readonly List<Rectangle> holes = [];

    SKPath? outline, surround;
    Rectangle surrounded;

    /// <summary>The holes. Only active ones count, and they can be anywhere in the tree.</summary>
    public List<RectTransform> Cutouts = [];

    public float CornerRadius = 24;

    /// <summary>Drawn in order, one on top of the other.</summary>
    public List<Rim> Rims = [];

    public override bool IsHit(Vector2 point)
    {
        if (!base.IsHit(point)) return false;
        foreach (var cutout in Cutouts)
            if (HoleOf(cutout).Contains(point)) return false;
        return true;
    }

    /// <summary>A hole's rectangle in this object's space; empty while the hole is inactive.</summary>
    Rectangle HoleOf(RectTransform? cutout) =>
        cutout is { Object: { IsDestroyed: false, ActiveInHierarchy: true } } && Matrix4x4.Invert(Transform.LocalToWorld, out var toOwn)
            ? cutout.Rect.Transform(cutout.LocalToWorld * toOwn)
            : default;

    protected internal override void Paint(Painter painter)
    {
        if (HaveHolesMoved()) Trace();
        var area = Area;
        if (outline is null)
        {
            painter.DrawRect(area, Color);
            return;
        }
        // Plain rectangles are filled many times faster than a path, so the path covers only the area close to the holes.
        var near = surrounded;
        Cover(painter, new(area.Left, near.Top), area.Max);
        Cover(painter, area.Min, new(area.Right, near.Bottom));
        Cover(painter, new(area.Left, near.Bottom), new(near.Left, near.Top));
        Cover(painter, new(near.Right, near.Bottom), new(area.Right, near.Top));
        Draw(painter, surround!, Color, 0);
        foreach (var rim in Rims) Draw(painter, outline, rim.Color, rim.Width);
    }

    /// <summary>Without anti-aliasing, so that neighbours meet without a seam.</summary>
    void Cover(Painter painter, Vector2 min, Vector2 max)
    {
        if (max.X <= min.X || max.Y <= min.Y) return;
        (paint.IsStroke, paint.IsAntialias, paint.Color) = (false, false, Color.WithAlpha(Color.a * painter.Opacity).ToSkia());
        painter.Canvas.DrawRect(Down(Rectangle.Between(min, max)), paint);
    }

    void Draw(Painter painter, SKPath path, Color color, float strokeWidth)
    {
        (paint.IsStroke, paint.IsAntialias, paint.StrokeWidth) = (strokeWidth > 0, strokeWidth > 0 || Rims.Count == 0, strokeWidth);
        paint.Color = color.WithAlpha(color.a * painter.Opacity).ToSkia();
        painter.Canvas.DrawPath(path, paint);
    }

    bool HaveHolesMoved()
    {
        bool moved = holes.Count != Cutouts.Count;
        for (int i = 0; i < Cutouts.Count && !moved; i++) moved = holes[i] != HoleOf(Cutouts[i]);
        return moved;
    }

    void Trace()
    {
        DropPaths();
        holes.Clear();
        holes.AddRange(Cutouts.Select(HoleOf));
        var open = holes.FindAll(hole => !hole.IsEmpty);
        if (open.Count == 0) return;
        using var builder = new SKPathBuilder();
        foreach (var hole in open) builder.AddRect(Down(hole));
        using var overlapping = builder.Detach();
        using var joined = overlapping.Simplify();
        using var rounding = new SKPaint { PathEffect = SKPathEffect.CreateCorner(CornerRadius) };
        outline = rounding.GetFillPath(joined);
        surrounded = open.Aggregate((all, hole) => all.Union(hole)).Inflate(2);
        builder.FillType = SKPathFillType.EvenOdd;
        builder.AddRect(Down(surrounded));
        builder.AddPath(outline);
        surround = builder.Detach();
    }

    static SKRect Down(Rectangle area) => new(area.Left, -area.Top, area.Right, -area.Bottom);

    void DropPaths()
    {
        outline?.Dispose();
        surround?.Dispose();
        outline = surround = null;
    }

    protected internal override void OnDestroy()
    {
        DropPaths();
        paint.Dispose();
    }
}
