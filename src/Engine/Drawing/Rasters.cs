namespace Engine;

/// <summary>
/// Owns the pixels of all pictures that are shown. A picture's pixels go when it is destroyed, when the window's size has
/// changed and nobody asks for the old size any more, or when they were not drawn for the longest time and memory runs short.
/// </summary>
static class Rasters
{
    const long MostBytes = 384L << 20;
    const int FramesUntilOutgrown = 120, FramesUntilSpare = 1800;

    static readonly List<(RasterSet Set, Raster Raster)> all = [];
    static long bytes;
    static int resizedAt = -1;

    static Rasters() => Screen.Resized += () => resizedAt = Frame;

    /// <summary>Counts drawn frames.</summary>
    public static int Frame { get; private set; }

    public static void BeginFrame()
    {
        Frame++;
        if (resizedAt >= 0 && Frame - resizedAt > FramesUntilOutgrown)
        {
            Drop((_, r) => r.LastUsed <= resizedAt);
            resizedAt = -1;
        }
        // Sizes of long ago, or of a single photo, beside one that is in use.
        if (Frame % FramesUntilSpare == 0) Drop((set, r) => set.All.Count > 1 && r.LastUsed < Frame - FramesUntilSpare);
        if (bytes > MostBytes) DropOldest();
    }

    public static void Added(RasterSet set, Raster raster)
    {
        all.Add((set, raster));
        bytes += raster.Bytes;
    }

    /// <summary>Forgets the pixels of a picture that is destroyed.</summary>
    public static void Forget(RasterSet set)
    {
        for (int i = all.Count - 1; i >= 0; i--)
        {
            if (all[i].Set != set) continue;
            bytes -= all[i].Raster.Bytes;
            all.RemoveAt(i);
        }
        set.DropAll();
    }

    /// <summary>Frees what the graphics card holds, before its context ends. Pictures are uploaded again when needed.</summary>
    public static void DropTextures()
    {
        foreach (var (_, raster) in all) raster.DropTexture();
    }

    static void DropOldest()
    {
        // Down to three quarters, so that this doesn't come up in every frame.
        var ages = all.Select(a => a.Raster).OrderBy(r => r.LastUsed).ToList();
        long left = bytes;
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
            bytes -= raster.Bytes;
            all.RemoveAt(i);
            set.Drop(raster);
        }
    }
}
