using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    /// <summary>Blurs what was drawn before, below the picture's shape.</summary>
    internal const string BlurBehind = "BlurBehind";

    internal const string Blur = "Blur";

    readonly SKPaint shaded = new() { IsAntialias = true };

    /// <param name="unitsPerPixel">Units of the current space for each of the picture's own pixels.</param>
    void DrawShaded(Raster raster, SKRect from, Rectangle at, float unitsPerPixel, Color tint, bool flipX, bool flipY, Material material)
    {
        var canvas = Canvas;
        var place = Down(at);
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
}
