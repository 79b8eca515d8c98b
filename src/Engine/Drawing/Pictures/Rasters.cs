using SkiaSharp;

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

    static Rasters() => Screen.Resized += NoteResize;

    /// <summary>Counts drawn frames.</summary>
    public static int Frame { get; private set; }

    public static void BeginFrame()
    {
        Frame++;
        if (resizedAt >= 0 && Frame - resizedAt > FramesUntilOutgrown)
        {
            Drop((_, r) => r.LastUsed <= resizedAt);
            resizedAt = -1;
            Background.Run(NativeHeap.Trim).Forget();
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

/// <summary>
/// One picture at the sizes at which it is shown. A new picture is drawn at once; when its size changes, the nearest one is
/// stretched until the new size has held for a few frames, and is then redrawn in the background.
/// </summary>
sealed class RasterSet(Picture picture)
{
    const int Largest = 4096, FramesUntilRedrawn = 6;

    /// <summary>A size in pixels that was asked for, and since when.</summary>
    record struct Wish(float Width, float Height, int First, int Last, bool IsBeingDrawn);

    readonly List<Raster> rasters = [];
    readonly List<Wish> wishes = [];

    public IReadOnlyList<Raster> All => rasters;

    /// <param name="mustFit">Draws it now if there is none of this very size.</param>
    /// <param name="fits">Whether its pixels are those of the screen, so that it may be copied without filtering.</param>
    public Raster Find(float width, float height, bool mustFit, out bool fits)
    {
        Limit(ref width, ref height, out bool isLimited);
        Raster? best = null;
        for (int i = 0; i < rasters.Count; i++)
        {
            var raster = rasters[i];
            if (MathF.Abs(raster.Width - width) < 0.03f && MathF.Abs(raster.Height - height) < 0.03f)
            {
                raster.LastUsed = Rasters.Frame;
                fits = !isLimited;
                return raster;
            }
            if (best is null || IsBetter(raster, best, width)) best = raster;
        }
        // What pops up from nothing is first seen tiny: it must not stay blurred until it rests.
        if (best is null || mustFit || best.Width < width * 0.6f)
        {
            fits = !isLimited;
            return Add(picture.Render(Pixels(width), Pixels(height)), width, height);
        }
        WishFor(width, height);
        best.LastUsed = Rasters.Frame;
        fits = false;
        return best;
    }

    /// <summary>Whether it has pixels of any size. If not, these are drawn in the background, for whoever can wait.</summary>
    public bool Prepare(float width, float height)
    {
        if (rasters.Count > 0) return true;
        foreach (var wish in wishes)
            if (wish.IsBeingDrawn) return false;
        Limit(ref width, ref height, out _);
        wishes.Add(new(width, height, Rasters.Frame, Rasters.Frame, false));
        Redraw(wishes.Count - 1);
        return false;
    }

    /// <summary>Pixels beyond those that a photo has, or beyond reason, bring nothing.</summary>
    void Limit(ref float width, ref float height, out bool isLimited)
    {
        float most = picture.IsVector ? Largest : Math.Min(Largest, Math.Max(picture.Size.X, picture.Size.Y));
        float share = Math.Min(1, most / Math.Max(width, height));
        isLimited = share < 0.9999f;
        width *= share;
        height *= share;
    }

    /// <summary>The smallest that is large enough, or else the largest.</summary>
    static bool IsBetter(Raster raster, Raster than, float width) =>
        raster.Width >= width ? than.Width < width || raster.Width < than.Width : than.Width < width && raster.Width > than.Width;

    static int Pixels(float size) => Math.Max(1, (int)MathF.Round(size));

    Raster Add(SKImage image, float width, float height)
    {
        var raster = new Raster(image, width, height, ownsPixels: !picture.Keeps(image));
        rasters.Add(raster);
        Rasters.Added(this, raster);
        return raster;
    }

    void WishFor(float width, float height)
    {
        for (int i = wishes.Count - 1; i >= 0; i--)
        {
            var wish = wishes[i];
            if (wish.Width == width && wish.Height == height)
            {
                wishes[i] = wish with { Last = Rasters.Frame };
                if (!wish.IsBeingDrawn && Rasters.Frame - wish.First >= FramesUntilRedrawn) Redraw(i);
                return;
            }
            if (wish.Last < Rasters.Frame - 1 && !wish.IsBeingDrawn) wishes.RemoveAt(i);
        }
        wishes.Add(new(width, height, Rasters.Frame, Rasters.Frame, false));
    }

    void Redraw(int index)
    {
        var wish = wishes[index] = wishes[index] with { IsBeingDrawn = true };
        Background.Run(() => picture.Render(Pixels(wish.Width), Pixels(wish.Height))).ContinueWith(drawn => MainThread.Post(() =>
        {
            wishes.RemoveAll(w => w.Width == wish.Width && w.Height == wish.Height);
            if (drawn.IsFaulted) EngineLog.Exception(drawn.Exception.InnerException!, picture);
            else if (picture.IsDestroyed) drawn.Result.Dispose();
            else Add(drawn.Result, wish.Width, wish.Height);
        }), TaskContinuationOptions.ExecuteSynchronously);
    }

    public void Drop(Raster raster)
    {
        rasters.Remove(raster);
        raster.Dispose();
    }

    public void DropAll()
    {
        foreach (var raster in rasters) raster.Dispose();
        rasters.Clear();
        wishes.Clear();
    }
}
