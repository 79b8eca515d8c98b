using System.Numerics;
using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    readonly SKPaint keepInside = new() { BlendMode = SKBlendMode.DstIn }, keepOutside = new() { BlendMode = SKBlendMode.DstOut };
    float opacityOutsideMask;

    /// <summary>How many layers are open. Painting goes to them, and not yet to the surface.</summary>
    int layers;

    /// <summary>Collects everything painted, until it is cut by <see cref="EndMask"/> or <see cref="BeginCut"/>.</summary>
    /// <param name="within">The bounds of what is painted, in the current space; null if unknown.</param>
    public void BeginMask(Rectangle? within = null)
    {
        if (within is { } bounds) Canvas.SaveLayer(Down(bounds), null);
        else Canvas.SaveLayer();
        layers++;
    }

    /// <summary>Collects everything painted until <see cref="EndLayer"/>, and fades it as one picture.</summary>
    /// <param name="within">The bounds of what is painted, in the current space; null if unknown.</param>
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

    /// <summary>Keeps only the collected parts that lie under a picture, or only those that don't.</summary>
    public void EndMask(Sprite? mask, Rectangle at, bool keepsInside = true)
    {
        BeginCut(keepsInside);
        DrawSprite(mask, at, Color.White);
        EndCut();
    }

    /// <summary>Whatever is drawn until <see cref="EndCut"/> isn't shown: its shape masks what was collected.</summary>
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

    /// <summary>Blurs what has been drawn behind the picture's shape.</summary>
    internal const string BlurBehind = "BlurBehind";

    internal const string Blur = "Blur";

    readonly SKPaint shaded = new() { IsAntialias = true };

    /// <param name="unitsPerPixel">Units of the current space per pixel of the picture.</param>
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

    /// <summary>Draws with a shader that reads what has been drawn so far.</summary>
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
        // Filters use the canvas's units, but the size is in pixels of a screen 1080 pixels high.
        float units = size * Screen.Height / 1080f / PixelsPerUnit;
        using var blur = SKImageFilter.CreateBlur(units, units, SKShaderTileMode.Clamp);
        canvas.ClipRect(place);
        canvas.SaveLayer(new SKCanvasSaveLayerRec { Backdrop = blur });
        canvas.Restore();
    }

    /// <summary>What has been drawn so far, for shaders that work in the current space.</summary>
    SKShader? ScreenSoFar()
    {
        if (Surface is null || !space.TryInvert(out var toSpace)) return null;
        using var picture = Surface.Snapshot();
        SurfacePixels = null;      // the surface may move to other memory, to keep the snapshot unchanged
        return picture.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, linear, toSpace);
    }

    // Glows and flashes on the CPU, written directly to the pixels.

    /// <summary>The surface's pixels in memory; looked up on demand if unknown.</summary>
    internal SKPixmap? SurfacePixels { get; set; }

    /// <summary>Adds a picture's light directly to the pixels, where possible.</summary>
    /// <param name="toSpace">Maps the picture's pixels to the current space, with y pointing down.</param>
    /// <returns>False if the drawing library has to do it: on the GPU, in layers and within rounded clips.</returns>
    bool AddLight(Raster raster, SKRect from, in Matrix3x2 toSpace, Color tint)
    {
        if (!CanWritePixels(raster, out var within)) return false;
        AddedLight.Add(SurfacePixels!, within, raster.Map!, from, ToPixels(toSpace), tint);
        return true;
    }

    /// <summary>Draws a whole picture, rotated or stretched, directly to the pixels where possible.</summary>
    /// <returns>
    /// False as for <see cref="AddLight"/>, and for a small picture whose missing outermost pixels would be noticed.
    /// </returns>
    bool DrawSmooth(Raster raster, SKRect from, in Matrix3x2 toSpace, Color tint)
    {
        const int large = 200 * 200;
        if (IsOnGpu || from.Width < raster.Pixels.Width - 0.1f || from.Height < raster.Pixels.Height - 0.1f) return false;
        if ((from.Width * from.Height < large && !raster.HasClearEdge) || !CanWritePixels(raster, out var within)) return false;
        SmoothRows.Draw(SurfacePixels!, within, raster.Map!, ToPixels(toSpace), tint);
        return true;
    }

    /// <summary>Wipes a plain colour, or a picture at its original size, directly onto the pixels.</summary>
    /// <returns>False if the drawing library has to do it.</returns>
    bool Wipe(Raster raster, SKRect from, SKRect place, Color tint, Material material)
    {
        if (IsOnGpu || layers > 0 || Surface is null || !target.IsClipRect || tint.a < 1 || space.SkewX != 0 || space.SkewY != 0)
            return false;
        SurfacePixels ??= Surface.PeekPixels();
        target.GetDeviceClipBounds(out var within);
        return SurfacePixels != null && WipedPixels.Draw(SurfacePixels, within, raster.Pixels, from, place, space, tint, material);
    }

    /// <summary>Whether a picture can be drawn straight into <see cref="SurfacePixels"/>, and into which part of them.</summary>
    bool CanWritePixels(Raster raster, out SKRectI within)
    {
        within = default;
        if (IsOnGpu || layers > 0 || Surface is null || !target.IsClipRect || raster.Map is not { } picture) return false;
        SurfacePixels ??= Surface.PeekPixels();
        return SurfacePixels?.ColorType == picture.ColorType && target.GetDeviceClipBounds(out within);
    }

    Matrix3x2 ToPixels(in Matrix3x2 toSpace) =>
        toSpace * new Matrix3x2(space.ScaleX, space.SkewY, space.SkewX, space.ScaleY, space.TransX, space.TransY);

    /// <summary>Maps the pixels of part of a picture to the rectangle it fills, with y pointing down.</summary>
    static Matrix3x2 Stretch(SKRect from, Rectangle at, bool flipX, bool flipY)
    {
        float across = at.Width / from.Width, down = at.Height / from.Height;
        return Matrix3x2.CreateTranslation(-from.MidX, -from.MidY) * Matrix3x2.CreateScale(flipX ? -across : across, flipY ? -down : down)
            * Matrix3x2.CreateTranslation(at.Center.X, -at.Center.Y);
    }
}
