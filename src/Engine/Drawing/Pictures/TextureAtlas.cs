using SkiaSharp;

namespace Engine;

/// <summary>Small pictures on the GPU, packed onto a few large pages between frames.</summary>
static class TextureAtlas
{
    /// <summary>Wider or taller pictures get a texture of their own.</summary>
    public const int LargestSide = 320;

    const int MostPages = 3;

    static readonly List<AtlasPage> pages = [];
    static readonly HashSet<Raster> waiting = [];

    /// <summary>The window's context; null if the CPU draws.</summary>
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

    /// <summary>Frees the pages. Large pictures keep their textures, as uploading them all again would hold up a frame.</summary>
    public static void Clear()
    {
        Rasters.LeavePages();
        foreach (var page in pages) page.Dispose();
        pages.Clear();
        waiting.Clear();
    }

    /// <remarks>The texture doesn't count towards the drawing library's limit, which is only for spare ones.</remarks>
    public static SKImage Upload(SKImage pixels) =>
        Gpu is null ? pixels : pixels.ToTextureImage(Gpu, mipmapped: false, budgeted: false) ?? pixels;

    /// <summary>Whether the picture is on a page. Small ones that aren't will be from the next frame on.</summary>
    public static bool Holds(Raster raster)
    {
        if (raster.Page != null) return true;
        if (raster.Pixels.Width <= LargestSide && raster.Pixels.Height <= LargestSide) waiting.Add(raster);
        return false;
    }

    /// <summary>Called before a frame is drawn: a page that changes after being drawn from would have to be copied.</summary>
    public static void PackWaiting()
    {
        if (waiting.Count == 0 || Gpu is null) return;
        foreach (var raster in waiting)
        {
            if (raster.LastUsed < Rasters.Frame - 1 || raster.Pixels.Handle == 0) continue;      // already gone again
            if (pages.Count > 0 && pages[^1].TryAdd(raster)) continue;
            if (pages.Count == MostPages)
            {
                // Much of what fills the pages is no longer shown; the rest is added again in the next frame.
                Clear();
                return;
            }
            pages.Add(new(Gpu));
            pages[^1].TryAdd(raster);
        }
        waiting.Clear();
    }
}

/// <summary>A large texture with many small pictures, so that they can be drawn in a single call.</summary>
sealed class AtlasPage : IDisposable
{
    public const int Size = 2048;

    /// <summary>Transparent pixels around each picture keep its neighbours from bleeding in when it is drawn between pixels.</summary>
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

    /// <summary>Adds a picture in the next free space, row by row; false if the page is full.</summary>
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
/// Drawing from an atlas always draws whole arrays. These are cached by length, in steps, so that a static screen allocates none;
/// unused entries draw nothing.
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
