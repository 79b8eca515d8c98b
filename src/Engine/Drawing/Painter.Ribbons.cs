using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    readonly SKPaint ribbonPaint = new() { Color = SKColors.White };

    /// <summary>Draws a band that already has the colours and opacity that it should show.</summary>
    internal void DrawRibbon(Ribbon ribbon, Material? material)
    {
        ribbonPaint.BlendMode = material is { Blend: Blend.Add } ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        ribbon.Paint(Canvas, ribbonPaint);
    }
}
