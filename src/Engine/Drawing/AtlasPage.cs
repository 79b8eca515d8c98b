using SkiaSharp;

namespace Engine;

/// <summary>A large texture that holds many small pictures, so that they can be drawn in one go.</summary>
sealed class AtlasPage : IDisposable
{
    public const int Size = 2048;

    /// <summary>A clear edge around each picture keeps its neighbours out when it is drawn between pixels.</summary>
    public const int Gap = 2;

    readonly SKSurface surface;
    SKImage? image;
    int x = Gap, y = Gap, rowHeight;

    public AtlasPage(GRContext gpu)
    {
        surface = SKSurface.Create(gpu, true, new SKImageInfo(Size, Size, SKImageInfo.PlatformColorType, SKAlphaType.Premul))
            ?? throw new InvalidOperationException("The graphics card has no memory for more pictures.");
        surface.Canvas.Clear(SKColors.Transparent);
    }

    public SKImage Image => image ??= surface.Snapshot();

    /// <summary>Puts a picture into the next free place, in rows; false when the page is full.</summary>
    public bool TryAdd(Raster raster)
    {
        int width = raster.Pixels.Width + Gap, height = raster.Pixels.Height + Gap;
        if (x + width > Size) (x, y, rowHeight) = (Gap, y + rowHeight, 0);
        if (y + height > Size) return false;
        image?.Dispose();
        image = null;
        surface.Canvas.DrawImage(raster.Pixels, x, y, new SKSamplingOptions(SKFilterMode.Nearest));
        raster.Page = this;
        raster.PlaceOnPage = new(x, y);
        x += width;
        rowHeight = Math.Max(rowHeight, height);
        return true;
    }

    public void Dispose()
    {
        image?.Dispose();
        surface.Dispose();
    }
}
