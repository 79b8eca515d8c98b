using System.Numerics;
using SkiaSharp;

namespace Engine;

// Glows and flashes on the processor, straight on the pixels.
public sealed partial class Painter
{
    /// <summary>Where the surface's pixels lie in memory; looked up when it is needed, if it isn't known.</summary>
    internal SKPixmap? SurfacePixels { get; set; }

    /// <summary>Adds a picture's light where it can be done on the pixels themselves.</summary>
    /// <param name="toSpace">Leads from the picture's pixels to the current space, with y downwards.</param>
    /// <returns>False where the drawing library has to do it: on the graphics card, in layers and within round clips.</returns>
    bool AddLight(Raster raster, SKRect from, in Matrix3x2 toSpace, Color tint)
    {
        if (IsOnGpu || layers > 0 || Surface is null || !target.IsClipRect || raster.Map is not { } light) return false;
        SurfacePixels ??= Surface.PeekPixels();
        if (SurfacePixels is null || SurfacePixels.ColorType != light.ColorType) return false;
        target.GetDeviceClipBounds(out var within);
        var toPixels = toSpace * new Matrix3x2(space.ScaleX, space.SkewY, space.SkewX, space.ScaleY, space.TransX, space.TransY);
        AddedLight.Add(SurfacePixels, within, light, from, toPixels, tint);
        return true;
    }

    /// <summary>From the pixels of a part of a picture to the rectangle that it fills, with y downwards.</summary>
    static Matrix3x2 Stretch(SKRect from, Rectangle at, bool flipX, bool flipY)
    {
        float across = at.Width / from.Width, down = at.Height / from.Height;
        return Matrix3x2.CreateTranslation(-from.MidX, -from.MidY) * Matrix3x2.CreateScale(flipX ? -across : across, flipY ? -down : down)
            * Matrix3x2.CreateTranslation(at.Center.X, -at.Center.Y);
    }
}
