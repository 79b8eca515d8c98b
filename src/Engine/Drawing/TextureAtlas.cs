using SkiaSharp;

namespace Engine;

/// <summary>Small pictures on the graphics card, packed between frames onto few large pages.</summary>
static class TextureAtlas
{
    /// <summary>Pictures wider or higher than this stand alone.</summary>
    public const int LargestSide = 320;

    const int MostPages = 6;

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
        Clear();
        Gpu = null;
    }

    static void Clear()
    {
        Rasters.DropTextures();
        foreach (var page in pages) page.Dispose();
        pages.Clear();
        waiting.Clear();
    }

    public static SKImage Upload(SKImage pixels) => Gpu is null ? pixels : pixels.ToTextureImage(Gpu, false) ?? pixels;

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
