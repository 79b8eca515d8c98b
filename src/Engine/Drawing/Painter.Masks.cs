using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    readonly SKPaint keepInside = new() { BlendMode = SKBlendMode.DstIn }, keepOutside = new() { BlendMode = SKBlendMode.DstOut };
    float opacityOutsideMask;

    /// <summary>Layers that are open: what is painted goes there, and not yet to the surface.</summary>
    int layers;

    /// <summary>Collects all that is painted until it is cut by <see cref="EndMask"/>, or by what is drawn in a cut.</summary>
    /// <param name="within">Nothing is painted outside of it, in the current space; null if that isn't known.</param>
    public void BeginMask(Rectangle? within = null)
    {
        if (within is { } bounds) Canvas.SaveLayer(Down(bounds), null);
        else Canvas.SaveLayer();
        layers++;
    }

    /// <summary>Collects all that is painted until <see cref="EndLayer"/> and dims it as one picture.</summary>
    internal void BeginLayer(float opacity)
    {
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)MathF.Round(opacity * 255)) };
        Canvas.SaveLayer(paint);
        layers++;
    }

    internal void EndLayer()
    {
        FlushBatch();
        target.Restore();
        layers--;
        canvasSpace = CanvasSpace.Unknown;
    }

    /// <summary>Keeps of what was collected only what lies under a picture, or only what doesn't.</summary>
    public void EndMask(Sprite? mask, Rectangle at, bool keepsInside = true)
    {
        BeginCut(keepsInside);
        DrawSprite(mask, at, Color.White);
        EndCut();
    }

    /// <summary>What is drawn until <see cref="EndCut"/> isn't shown: its shape cuts what was collected.</summary>
    public void BeginCut(bool keepsInside)
    {
        Canvas.SaveLayer(keepsInside ? keepInside : keepOutside);
        layers++;
        opacityOutsideMask = Opacity;
        Opacity = 1;
    }

    public void EndCut()
    {
        FlushBatch();
        target.Restore();
        target.Restore();
        layers -= 2;
        Opacity = opacityOutsideMask;
        canvasSpace = CanvasSpace.Unknown;
    }
}
