using SkiaSharp;

namespace Engine;

/// <summary>A rectangle with rounded corners, in a single colour or a vertical gradient, with an outline if that has a width.</summary>
public sealed class Shape : Graphic
{
    readonly SKPaint fill = new() { IsAntialias = true }, line = new() { IsAntialias = true, IsStroke = true };
    (Rectangle Area, Color Upper, Color Lower) shaded;

    /// <summary>Limited to half the shorter side, so a large number makes pills and circles.</summary>
    public float CornerRadius;

    /// <summary>The colour at the lower edge; null for a single colour.</summary>
    public Color? LowerColor;

    public Color OutlineColor = Color.Clear;

    /// <summary>The outline lies inside the rectangle.</summary>
    public float OutlineWidth;

    protected internal override void Paint(Painter painter)
    {
        var area = Area;
        if (area.IsEmpty || painter.Opacity <= 0) return;
        var upper = Color * StateTint;
        if (upper.a > 0)
        {
            Shade(area, upper, (LowerColor ?? Color) * StateTint);
            byte alpha = (byte)(painter.Opacity * 255 + 0.5f);
            fill.Color = LowerColor is null ? upper.WithAlpha(upper.a * painter.Opacity).ToSkia() : SKColors.White.WithAlpha(alpha);
            Draw(painter, area, CornerRadius, fill);
        }
        if (OutlineWidth <= 0 || OutlineColor.a <= 0) return;
        line.StrokeWidth = OutlineWidth;
        line.Color = (OutlineColor * StateTint * new Color(1, 1, 1, painter.Opacity)).ToSkia();
        Draw(painter, area.Inflate(-OutlineWidth / 2), CornerRadius - OutlineWidth / 2, line);
    }

    void Shade(Rectangle area, Color upper, Color lower)
    {
        if (LowerColor is null || shaded == (area, upper, lower)) return;
        shaded = (area, upper, lower);
        fill.Shader?.Dispose();
        fill.Shader = SKShader.CreateLinearGradient(new(0, -area.Top), new(0, -area.Bottom), [upper.ToSkia(), lower.ToSkia()],
            SKShaderTileMode.Clamp);
    }

    static void Draw(Painter painter, Rectangle area, float radius, SKPaint paint)
    {
        radius = Math.Clamp(radius, 0, Math.Min(area.Width, area.Height) / 2);
        painter.Canvas.DrawRoundRect(new SKRect(area.Left, -area.Top, area.Right, -area.Bottom), radius, radius, paint);
    }

    protected internal override void OnDestroy()
    {
        fill.Shader?.Dispose();
        fill.Dispose();
        line.Dispose();
    }
}
