using SkiaSharp;

namespace Engine;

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
