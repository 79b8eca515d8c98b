using SkiaSharp;

namespace Engine;

/// <summary>Small pictures on the graphics card, packed between frames onto few large pages.</summary>
static class TextureAtlas
{
    /// <summary>Pictures wider or higher than this stand alone.</summary>
    public const int LargestSide = 320;

    const int MostPages = 3;

    static readonly List<AtlasPage> pages = [];
    static readonly HashSet<Raster> waiting = [];

    /// <summary>The context of the window; null where the processor draws.</summary>
    public static GRContext? Gpu { get; private set; }

    public static void Open(GRContext gpu)
    {
        Gpu = gpu;
        Rehearsal.Begin(gpu);
    }

    /// <summary>Frees all textures, before the context ends.</summary>
    public static void Close()
    {
        Rehearsal.End();
        Rasters.DropTextures();
        Clear();
        Gpu = null;
    }

    /// <summary>Frees the pages. Large pictures keep their textures, as sending all of them again would hold up a frame.</summary>
    public static void Clear()
    {
        Rasters.LeavePages();
        foreach (var page in pages) page.Dispose();
        pages.Clear();
        waiting.Clear();
    }

    /// <remarks>Its size doesn't count against the drawing library's limit, which is for spare textures alone.</remarks>
    public static SKImage Upload(SKImage pixels) =>
        Gpu is null ? pixels : pixels.ToTextureImage(Gpu, mipmapped: false, budgeted: false) ?? pixels;

    /// <summary>True when the picture lies on a page. Small ones that don't will do so from the next frame on.</summary>
    public static bool Holds(Raster raster)
    {
        if (raster.Page != null) return true;
        if (raster.Pixels.Width <= LargestSide && raster.Pixels.Height <= LargestSide) waiting.Add(raster);
        return false;
    }

    /// <summary>Runs before a frame is drawn: a page that changes after it was drawn from would have to be copied.</summary>
    public static void PackWaiting()
    {
        if (waiting.Count == 0 || Gpu is null) return;
        foreach (var raster in waiting)
        {
            if (raster.LastUsed < Rasters.Frame - 1 || raster.Pixels.Handle == 0) continue;      // already gone again
            if (pages.Count > 0 && pages[^1].TryAdd(raster)) continue;
            if (pages.Count == MostPages)
            {
                // Much of what fills the pages is no longer shown; what is comes back in the next frame.
                Clear();
                return;
            }
            pages.Add(new(Gpu));
            pages[^1].TryAdd(raster);
        }
        waiting.Clear();
    }
}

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
        surface = SKSurface.Create(gpu, budgeted: false, new SKImageInfo(Size, Size, SKImageInfo.PlatformColorType, SKAlphaType.Premul))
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

/// <summary>
/// Drawing from an atlas takes arrays that are drawn whole. These are kept for every length that comes up, in steps, so that
/// a resting screen makes none; what is left over draws nothing.
/// </summary>
static class AtlasArrays
{
    const int Exact = 16, Step = 32;

    static readonly List<(SKRect[], SKRotationScaleMatrix[], SKColor[])?> kept = [];

    public static (SKRect[] From, SKRotationScaleMatrix[] At, SKColor[] Colors) For(int count)
    {
        int index = count <= Exact ? count : Exact + (count - Exact + Step - 1) / Step;
        int length = count <= Exact ? count : Exact + (index - Exact) * Step;
        while (kept.Count <= index) kept.Add(null);
        return kept[index] ??= (new SKRect[length], new SKRotationScaleMatrix[length], new SKColor[length]);
    }
}
