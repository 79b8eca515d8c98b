using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Covers its rectangle but for some holes. It keeps the pointer from what lies below, except where there is a hole: so a
/// tutorial leaves one thing to press.
/// </summary>
public sealed class CutoutOverlay : Graphic
{
    readonly SKPaint rim = new() { IsAntialias = true, IsStroke = true };

    /// <summary>The holes; only those that are active count. They may lie anywhere in the tree.</summary>
    public List<RectTransform> Cutouts = [];

    public float CornerRadius = 24;

    public Color RimColor = Color.Clear;

    /// <summary>Drawn around each hole.</summary>
    public float RimWidth;

    public override bool IsHit(Vector2 point)
    {
        if (!base.IsHit(point)) return false;
        foreach (var cutout in Cutouts)
            if (IsOpen(cutout) && HoleOf(cutout).Contains(point)) return false;
        return true;
    }

    static bool IsOpen(RectTransform? cutout) => cutout is { Object: { IsDestroyed: false, ActiveInHierarchy: true } };

    /// <summary>Where a hole lies in this object's space.</summary>
    Rectangle HoleOf(RectTransform cutout) =>
        Matrix4x4.Invert(Transform.LocalToWorld, out var toOwn) ? cutout.Rect.Transform(cutout.LocalToWorld * toOwn) : default;

    protected internal override void Paint(Painter painter)
    {
        var canvas = painter.Canvas;
        canvas.Save();
        foreach (var cutout in Cutouts)
        {
            if (!IsOpen(cutout)) continue;
            using var hole = Rounded(HoleOf(cutout), CornerRadius);
            canvas.ClipRoundRect(hole, SKClipOperation.Difference, antialias: true);
        }
        painter.DrawRect(Area, Color);
        canvas.Restore();
        if (RimWidth <= 0 || RimColor.a <= 0) return;
        rim.StrokeWidth = RimWidth;
        rim.Color = RimColor.WithAlpha(RimColor.a * painter.Opacity).ToSkia();
        foreach (var cutout in Cutouts)
        {
            if (!IsOpen(cutout)) continue;
            using var hole = Rounded(HoleOf(cutout).Inflate(RimWidth / 2), CornerRadius + RimWidth / 2);
            canvas.DrawRoundRect(hole, rim);
        }
    }

    static SKRoundRect Rounded(Rectangle area, float radius)
    {
        radius = Math.Clamp(radius, 0, Math.Max(0, Math.Min(area.Width, area.Height) / 2));
        return new(new SKRect(area.Left, -area.Top, area.Right, -area.Bottom), radius, radius);
    }

    protected internal override void OnDestroy() => rim.Dispose();
}
