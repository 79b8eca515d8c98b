namespace Engine;

/// <summary>
/// Owns the pixels of all pictures that are shown. A picture's pixels go when it is destroyed, when the window's size has
/// changed and nobody asks for the old size any more, or when they were not drawn for the longest time and memory runs short.
/// </summary>
static class Rasters
{
    /// <summary>Enough for a room with its figure, a level and all panels over them.</summary>
    const int ScreensKept = 7;

    const long LeastBytesKept = 48L << 20, BytesWorthReturning = 8L << 20;
    const int FramesUntilOutgrown = 120, FramesUntilSpare = 1800, FramesBetweenCounts = 20;

    static readonly List<(RasterSet Set, Raster Raster)> all = [];

    /// <summary>Bytes that came since the last count, and that came or went since memory was last given back to the system.</summary>
    static long addedBytes, turnover;

    static (int Frame, float Pixels) taken;
    static int resizedAt = -1;

    static Rasters()
    {
        Screen.Resized += NoteResize;
        // The drawing library keeps what it has blurred or unpacked, but what is drawn from that is kept here.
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

    /// <summary>Beyond this, what wasn't drawn for the longest time goes.</summary>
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
        // Sizes of long ago, or of a single photo, beside one that is in use.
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
    /// Whether so many new pixels may come in this frame. The graphics card has to be sent each of them, and the layers of a room are all
    /// ready at about the same time: a frame takes one of any size, or as many as fill half the screen.
    /// </summary>
    public static bool MayTake(float pixels)
    {
        float before = taken.Frame == Clock.Frame ? taken.Pixels : 0;
        if (TextureAtlas.Gpu != null && before > 0 && before + pixels > Screen.Width * Screen.Height / 2) return false;
        taken = (Clock.Frame, before + pixels);
        return true;
    }

    /// <summary>Forgets the pixels of a picture that is destroyed.</summary>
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

    /// <summary>Lets go of the last game's pixels: where no frames are drawn, as in tests, they would never grow old.</summary>
    public static void Reset() => Drop(static (_, _) => true);

    /// <summary>Frees what the graphics card holds, before its context ends. Pictures are uploaded again when needed.</summary>
    public static void DropTextures()
    {
        foreach (var (_, raster) in all) raster.DropTexture();
    }

    public static void LeavePages()
    {
        foreach (var (_, raster) in all) raster.Page = null;
    }

    /// <summary>While a border is dragged, sizes come faster than they grow old: keeps what is shown, and one size of all else.</summary>
    static void NoteResize()
    {
        Drop((set, r) => set.All.Count > 1 && r.LastUsed < Frame - 1);
        resizedAt = Frame;
    }

    static void DropOldest()
    {
        // Down to three quarters, so that this doesn't come up in every frame.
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
