namespace Engine;

/// <summary>
/// Owns the pixels of all pictures shown. They are freed when the picture is destroyed, when the window was resized and nobody uses
/// the old size any more, or when memory runs short, least recently drawn first.
/// </summary>
static class Rasters
{
    /// <summary>Enough for a room with its character, a level and all panels on top of them.</summary>
    const int ScreensKept = 7;

    const long LeastBytesKept = 48L << 20, BytesWorthReturning = 8L << 20;
    const int FramesUntilOutgrown = 120, FramesUntilSpare = 1800, FramesBetweenCounts = 20;

    static readonly List<(RasterSet Set, Raster Raster)> all = [];

    /// <summary>Bytes added since the last count, and bytes added or removed since memory was last returned to the system.</summary>
    static long addedBytes, turnover;

    static (int Frame, float Pixels) taken;
    static int resizedAt = -1;

    static Rasters()
    {
        Screen.Resized += NoteResize;
        // The drawing library caches whatever it has blurred or decompressed, but the results are cached here.
        SkiaSharp.SKGraphics.SetResourceCacheTotalByteLimit(6 << 20);
    }

    /// <summary>Counts drawn frames.</summary>
    public static int Frame { get; private set; }

    public static long Bytes
    {
        get
        {
            long bytes = 0;
            foreach (var (_, raster) in all) bytes += raster.Bytes;
            return bytes;
        }
    }

    /// <summary>Above this, the least recently drawn pixels are freed.</summary>
    public static long MostBytes => Math.Max(LeastBytesKept, ScreensKept * 4L * Screen.Width * Screen.Height);

    public static void BeginFrame()
    {
        Frame++;
        if (resizedAt >= 0 && Frame - resizedAt > FramesUntilOutgrown)
        {
            Drop((_, r) => r.LastUsed <= resizedAt);
            resizedAt = -1;
            TextureAtlas.Clear();       // its pages are full of sizes that are gone
            Background.Run(NativeHeap.CollectAndTrim).Forget();
        }
        // Old sizes, or those made for a single photo, of pictures that have others.
        if (Frame % FramesUntilSpare == 0) Drop((set, r) => set.All.Count > 1 && r.LastUsed < Frame - FramesUntilSpare);
        if (Frame % FramesBetweenCounts != 0 && addedBytes < MostBytes / 8) return;
        turnover += addedBytes;
        addedBytes = 0;
        if (Bytes > MostBytes) DropOldest();
        if (turnover < BytesWorthReturning) return;
        turnover = 0;
        Background.Run(NativeHeap.Trim).Forget();
    }

    public static void Added(RasterSet set, Raster raster)
    {
        all.Add((set, raster));
        addedBytes += raster.Bytes;
    }

    /// <summary>
    /// Whether this many new pixels may be added in this frame. All have to be uploaded to the GPU, and a room's layers are ready at about
    /// the same time, so a frame takes one picture of any size, or as many as fill half the screen.
    /// </summary>
    public static bool MayTake(float pixels)
    {
        float before = taken.Frame == Clock.Frame ? taken.Pixels : 0;
        if (TextureAtlas.Gpu != null && before > 0 && before + pixels > Screen.Width * Screen.Height / 2) return false;
        taken = (Clock.Frame, before + pixels);
        return true;
    }

    /// <summary>Frees the pixels of a picture.</summary>
    public static void Forget(RasterSet set)
    {
        for (int i = all.Count - 1; i >= 0; i--)
        {
            if (all[i].Set != set) continue;
            turnover += all[i].Raster.Bytes;
            all.RemoveAt(i);
        }
        set.DropAll();
    }

    /// <summary>Frees the last game's pixels: where no frames are drawn, as in tests, they would never expire.</summary>
    public static void Reset() => Drop(static (_, _) => true);

    /// <summary>Frees all textures before the GPU's context ends. Pictures are uploaded again when needed.</summary>
    public static void DropTextures()
    {
        foreach (var (_, raster) in all) raster.DropTexture();
    }

    public static void LeavePages()
    {
        foreach (var (_, raster) in all) raster.Page = null;
    }

    /// <summary>While a window border is dragged, sizes pile up: keeps only those shown, and one size of everything else.</summary>
    static void NoteResize()
    {
        Drop((set, r) => set.All.Count > 1 && r.LastUsed < Frame - 1);
        resizedAt = Frame;
    }

    static void DropOldest()
    {
        // Down to three quarters, so that this isn't needed in every frame.
        var ages = all.Select(a => a.Raster).OrderBy(r => r.LastUsed).ToList();
        long left = Bytes;
        int limit = 0;
        foreach (var raster in ages)
        {
            if (left <= MostBytes / 4 * 3 || raster.LastUsed >= Frame - 1) break;
            left -= raster.Bytes;
            limit = raster.LastUsed;
        }
        Drop((_, r) => r.LastUsed <= limit);
    }

    static void Drop(Func<RasterSet, Raster, bool> isOld)
    {
        for (int i = all.Count - 1; i >= 0; i--)
        {
            var (set, raster) = all[i];
            if (!isOld(set, raster)) continue;
            turnover += raster.Bytes;
            all.RemoveAt(i);
            set.Drop(raster);
        }
    }
}
