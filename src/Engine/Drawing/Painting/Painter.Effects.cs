using System.Numerics;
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
    /// <param name="within">Nothing is painted outside of it, in the current space; null if that isn't known.</param>
    internal void BeginLayer(float opacity, Rectangle? within = null)
    {
        SetPaint(Color.White.WithAlpha(opacity), SKBlendMode.SrcOver);
        if (within is { } bounds) Canvas.SaveLayer(Down(bounds), paint);
        else Canvas.SaveLayer(paint);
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

    /// <summary>Blurs what was drawn before, below the picture's shape.</summary>
    internal const string BlurBehind = "BlurBehind";

    internal const string Blur = "Blur";

    readonly SKPaint shaded = new() { IsAntialias = true };

    /// <param name="unitsPerPixel">Units of the current space for each of the picture's own pixels.</param>
    void DrawShaded(Raster raster, SKRect from, Rectangle at, float unitsPerPixel, Color tint, bool flipX, bool flipY, Material material)
    {
        var canvas = Canvas;
        var place = Down(at);
        if (material.Shader == WipedPixels.Shader && !flipX && !flipY && Wipe(raster, from, place, tint, material)) return;
        canvas.Save();
        if (flipX || flipY) canvas.Scale(flipX ? -1 : 1, flipY ? -1 : 1, place.MidX, place.MidY);
        shaded.Color = SKColors.White.WithAlpha(tint.ToSkia().Alpha);
        shaded.ColorFilter = IsWhite(tint) ? null : TintFilters.Find(tint.WithAlpha(1).ToSkia());
        shaded.BlendMode = material.Blend == Blend.Add ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        var image = IsOnGpu ? raster.Texture : raster.Pixels;
        float size = material.GetFloat("_Size");
        if (material.Shader is Blur or BlurBehind)
        {
            if (material.Shader == Blur) DrawBlurred(canvas, image, from, place, size * unitsPerPixel);
            else DrawBlurBehind(canvas, place, size);
        }
        else
        {
            var shader = Shader.Find(material.Shader);
            if (shader.ReadsScreen) DrawBent(canvas, shader, image, from, place, material);
            else
            {
                shaded.Shader = material.Make(shader, image, from, place);
                canvas.DrawRect(place, shaded);
            }
            shaded.Shader = null;
        }
        canvas.Restore();
    }

    /// <summary>Draws with a shader that reads what was drawn until now.</summary>
    void DrawBent(SKCanvas canvas, Shader shader, SKImage image, SKRect from, SKRect place, Material material)
    {
        using var picture = Shader.Stretch(image, from, place);
        using var seen = ScreenSoFar();
        using var colours = shader.With(material, picture, seen, place);
        shaded.Shader = colours;
        canvas.DrawRect(place, shaded);
    }

    void DrawBlurred(SKCanvas canvas, SKImage image, SKRect from, SKRect place, float units)
    {
        using var filter = units > 0 ? SKImageFilter.CreateBlur(units, units) : null;
        shaded.ImageFilter = filter;
        canvas.DrawImage(image, from, place, linear, shaded);
        shaded.ImageFilter = null;
    }

    void DrawBlurBehind(SKCanvas canvas, SKRect place, float size)
    {
        if (!(size > 0)) return;
        // Filters are measured in the canvas's space, the size in pixels of a screen that is 1080 high.
        float units = size * Screen.Height / 1080f / PixelsPerUnit;
        using var blur = SKImageFilter.CreateBlur(units, units, SKShaderTileMode.Clamp);
        canvas.ClipRect(place);
        canvas.SaveLayer(new SKCanvasSaveLayerRec { Backdrop = blur });
        canvas.Restore();
    }

    /// <summary>What was drawn until now, for shaders that work in the current space.</summary>
    SKShader? ScreenSoFar()
    {
        if (Surface is null || !space.TryInvert(out var toSpace)) return null;
        using var picture = Surface.Snapshot();
        SurfacePixels = null;      // the surface may go on in other memory, so that the snapshot stays as it is
        return picture.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, linear, toSpace);
    }

    // Glows and flashes on the processor, straight on the pixels.

    /// <summary>Where the surface's pixels lie in memory; looked up when it is needed, if it isn't known.</summary>
    internal SKPixmap? SurfacePixels { get; set; }

    /// <summary>Adds a picture's light where it can be done on the pixels themselves.</summary>
    /// <param name="toSpace">Leads from the picture's pixels to the current space, with y downwards.</param>
    /// <returns>False where the drawing library has to do it: on the graphics card, in layers and within round clips.</returns>
    bool AddLight(Raster raster, SKRect from, in Matrix3x2 toSpace, Color tint)
    {
        if (!CanWritePixels(raster, out var within)) return false;
        AddedLight.Add(SurfacePixels!, within, raster.Map!, from, ToPixels(toSpace), tint);
        return true;
    }

    /// <summary>Draws a whole picture turned or stretched, where that can be done on the pixels themselves.</summary>
    /// <returns>
    /// False as for <see cref="AddLight"/>, and for a small picture with an edge that would be seen to lack its last pixels.
    /// </returns>
    bool DrawSmooth(Raster raster, SKRect from, in Matrix3x2 toSpace, Color tint)
    {
        const int large = 200 * 200;
        if (IsOnGpu || from.Width < raster.Pixels.Width - 0.1f || from.Height < raster.Pixels.Height - 0.1f) return false;
        if ((from.Width * from.Height < large && !raster.HasClearEdge) || !CanWritePixels(raster, out var within)) return false;
        SmoothRows.Draw(SurfacePixels!, within, raster.Map!, ToPixels(toSpace), tint);
        return true;
    }

    /// <summary>Wipes a plain colour, or a picture of its own size, over the pixels themselves.</summary>
    /// <returns>False where the drawing library has to do it.</returns>
    bool Wipe(Raster raster, SKRect from, SKRect place, Color tint, Material material)
    {
        if (IsOnGpu || layers > 0 || Surface is null || !target.IsClipRect || tint.a < 1 || space.SkewX != 0 || space.SkewY != 0)
            return false;
        SurfacePixels ??= Surface.PeekPixels();
        target.GetDeviceClipBounds(out var within);
        return SurfacePixels != null && WipedPixels.Draw(SurfacePixels, within, raster.Pixels, from, place, space, tint, material);
    }

    /// <summary>Whether a picture may be drawn straight into <see cref="SurfacePixels"/>, and into which part of them.</summary>
    bool CanWritePixels(Raster raster, out SKRectI within)
    {
        within = default;
        if (IsOnGpu || layers > 0 || Surface is null || !target.IsClipRect || raster.Map is not { } picture) return false;
        SurfacePixels ??= Surface.PeekPixels();
        return SurfacePixels?.ColorType == picture.ColorType && target.GetDeviceClipBounds(out within);
    }

    Matrix3x2 ToPixels(in Matrix3x2 toSpace) =>
        toSpace * new Matrix3x2(space.ScaleX, space.SkewY, space.SkewX, space.ScaleY, space.TransX, space.TransY);

    /// <summary>From the pixels of a part of a picture to the rectangle that it fills, with y downwards.</summary>
    static Matrix3x2 Stretch(SKRect from, Rectangle at, bool flipX, bool flipY)
    {
        float across = at.Width / from.Width, down = at.Height / from.Height;
        return Matrix3x2.CreateTranslation(-from.MidX, -from.MidY) * Matrix3x2.CreateScale(flipX ? -across : across, flipY ? -down : down)
            * Matrix3x2.CreateTranslation(at.Center.X, -at.Center.Y);
    }
}
