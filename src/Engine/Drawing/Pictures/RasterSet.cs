using SkiaSharp;

namespace Engine;

/// <summary>
/// One picture at the sizes at which it is shown. A new picture is rendered at once, unless the caller can wait. When its size
/// changes, the nearest one is stretched until the new size has been stable for a few frames, and been rendered in the background.
/// </summary>
sealed class RasterSet(Picture picture)
{
    const int Largest = 4096, FramesUntilRedrawn = 6;

    /// <summary>Rendering this many pixels takes about a millisecond.</summary>
    const int FewPixels = 128 * 128;

    /// <summary>A requested size in pixels, and the first and last frame of the request.</summary>
    record struct Wish(float Width, float Height, int First, int Last);

    /// <summary>A size being rendered in the background.</summary>
    sealed record Drawing(float Width, float Height, Task<SKImage> Pixels)
    {
        /// <summary>Pixels that nobody takes, because the picture has gone meanwhile, are freed.</summary>
        public bool IsTaken { get; set; }
    }

    readonly List<Raster> rasters = [];
    readonly List<Wish> wishes = [];
    Drawing? drawing;
    bool hasFailed;

    public IReadOnlyList<Raster> All => rasters;

    /// <param name="mustFit">Renders it now if there is none of exactly this size.</param>
    /// <param name="fits">Whether its pixels match the screen's, so that it can be copied without filtering.</param>
    public Raster Find(float width, float height, bool mustFit, out bool fits)
    {
        Limit(ref width, ref height, out bool isLimited);
        if (rasters.Count == 0 && drawing != null) Finish(drawing);        // waiting for it is faster than starting over
        Raster? best = null;
        for (int i = 0; i < rasters.Count; i++)
        {
            var raster = rasters[i];
            if (Fits(raster, width, height))
            {
                raster.LastUsed = Rasters.Frame;
                fits = !isLimited;
                return raster;
            }
            if (best is null || IsBetter(raster, best, width)) best = raster;
        }
        // Things that pop up start out tiny, and mustn't stay blurred until they come to rest.
        bool isBlurred = best?.Width < width * 0.6f;
        if (best is null || mustFit || (isBlurred && (width * height <= FewPixels || Background.RunsInline)))
        {
            fits = !isLimited;
            return Add(picture.Render(Pixels(width), Pixels(height)), width, height);
        }
        if (isBlurred || HasHeld(width, height)) Begin(width, height);
        best.LastUsed = Rasters.Frame;
        fits = false;
        return best;
    }

    /// <summary>Whether <see cref="Find"/> would return immediately. If not, starts rendering in the background.</summary>
    public bool Prepare(float width, float height, bool mustFit = false)
    {
        // A picture that can't be drawn is left to Find, which reports why.
        if (!picture.IsVector || hasFailed || (rasters.Count > 0 && !mustFit)) return true;
        Limit(ref width, ref height, out _);
        foreach (var raster in rasters)
        {
            if (!Fits(raster, width, height)) continue;
            raster.LastUsed = Rasters.Frame;
            return true;
        }
        Begin(width, height);
        return false;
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
        drawing = null;
    }

    /// <summary>More pixels than a photo has, or than make sense, gain nothing.</summary>
    void Limit(ref float width, ref float height, out bool isLimited)
    {
        float most = picture.IsVector ? Largest : Math.Min(Largest, Math.Max(picture.Size.X, picture.Size.Y));
        float share = Math.Min(1, most / Math.Max(width, height));
        isLimited = share < 0.9999f;
        width *= share;
        height *= share;
    }

    static bool Fits(Raster raster, float width, float height) =>
        MathF.Abs(raster.Width - width) < 0.03f && MathF.Abs(raster.Height - height) < 0.03f;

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

    /// <summary>Records that a size is wanted, and returns whether it has been for long enough to be worth rendering.</summary>
    bool HasHeld(float width, float height)
    {
        for (int i = wishes.Count - 1; i >= 0; i--)
        {
            var wish = wishes[i];
            if (wish.Last < Rasters.Frame - 1) wishes.RemoveAt(i);
            else if (wish.Width == width && wish.Height == height)
            {
                wishes[i] = wish with { Last = Rasters.Frame };
                return Rasters.Frame - wish.First >= FramesUntilRedrawn;
            }
        }
        wishes.Add(new(width, height, Rasters.Frame, Rasters.Frame));
        return false;
    }

    /// <summary>Renders a size in the background, unless another is in progress.</summary>
    void Begin(float width, float height)
    {
        if (drawing is { Pixels.IsCompleted: true } && Rasters.MayTake(drawing.Width * drawing.Height)) Finish(drawing);
        else if (drawing is null && !hasFailed)
        {
            drawing = new(width, height, Render(Pixels(width), Pixels(height)));
            FinishWhenDrawn(drawing).Forget();
        }
    }

    Task<SKImage> Render(int width, int height) => Background.Run(() => picture.Render(width, height));

    /// <summary>Finishes even if nobody asks for the picture any more, so that its pixels are counted, and freed in due course.</summary>
    async Task FinishWhenDrawn(Drawing begun)
    {
        bool IsWanted() => ReferenceEquals(drawing, begun);
        await Wait.NextFrame();
        await Wait.Until(() => begun.Pixels.IsCompleted && (!IsWanted() || Rasters.MayTake(begun.Width * begun.Height)));
        if (IsWanted()) Finish(begun);
        else if (begun is { IsTaken: false, Pixels: { IsCompletedSuccessfully: true, Result: var spare } } && !picture.Keeps(spare))
            spare.Dispose();
    }

    void Finish(Drawing begun)
    {
        (drawing, begun.IsTaken) = (null, true);
        try { Add(begun.Pixels.GetAwaiter().GetResult(), begun.Width, begun.Height); }
        catch (Exception error)
        {
            hasFailed = true;
            EngineLog.Exception(error, picture);
        }
    }
}
