using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    /// <summary>Draws shaped text with its first baseline beginning at a point. Keep blob and paints until the text changes.</summary>
    /// <param name="stroke">Drawn first, so that it shows around the letters only.</param>
    public void DrawText(SKTextBlob blob, float x, float y, SKPaint fill, SKPaint? stroke = null)
    {
        if (Opacity <= 0) return;
        var canvas = Canvas;
        if (stroke != null) DrawDimmed(canvas, blob, x, y, stroke);
        DrawDimmed(canvas, blob, x, y, fill);
    }

    void DrawDimmed(SKCanvas canvas, SKTextBlob blob, float x, float y, SKPaint ink)
    {
        if (Opacity >= 1) { canvas.DrawText(blob, x, -y, ink); return; }
        var full = ink.Color;
        ink.Color = full.WithAlpha((byte)(full.Alpha * Opacity + 0.5f));   // dims gradients as well
        canvas.DrawText(blob, x, -y, ink);
        ink.Color = full;
    }
}
