using System.Numerics;
using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    readonly SKPaint paint = new();

    /// <summary>Makes upright pictures end on the pixel where their neighbours begin, so that there are no gaps between them.</summary>
    internal bool JoinsNeighbours { get; set; }

    /// <summary>Draws a sprite stretched to a rectangle. A missing or destroyed sprite draws nothing.</summary>
    public void DrawSprite(Sprite? sprite, Rectangle at, Color tint, bool flipX = false, bool flipY = false, Material? material = null)
    {
        if (CanDraw(sprite, at)) DrawPart(sprite!, sprite!.Part, at, tint, flipX, flipY, material);
    }

    /// <summary>Draws the part of a sprite that <paramref name="amount"/> uncovers, for bars and dials.</summary>
    public void DrawFilled(Sprite? sprite, Rectangle at, Color tint, Fill fill, float amount, Material? material = null, float start = 0)
    {
        if (!CanDraw(sprite, at) || !(amount > 0)) return;
        if (amount >= 1) { DrawPart(sprite!, sprite!.Part, at, tint, false, false, material); return; }
        if (fill is Fill.Clockwise or Fill.CounterClockwise)
        {
            DrawSector(sprite!, at, tint, start, fill == Fill.Clockwise ? 360 * amount : -360 * amount, material);
            return;
        }
        DrawPart(sprite!, Share(sprite!.Part, fill, amount), Share(at, fill, amount), tint, false, false, material);
    }

    static Rectangle Share(Rectangle whole, Fill fill, float amount) => fill switch
    {
        Fill.FromLeft => whole with { Width = whole.Width * amount },
        Fill.FromRight => whole with { X = whole.Right - whole.Width * amount, Width = whole.Width * amount },
        Fill.FromBottom => whole with { Height = whole.Height * amount },
        _ => whole with { Y = whole.Top - whole.Height * amount, Height = whole.Height * amount },
    };

    void DrawSector(Sprite sprite, Rectangle at, Color tint, float start, float degrees, Material? material)
    {
        var path = Sectors.Get(at, start, degrees);
        var canvas = Canvas;
        canvas.Save();
        canvas.ClipPath(path, SKClipOperation.Intersect, antialias: true);
        DrawPart(sprite, sprite.Part, at, tint, false, false, material);
        PopClip();
    }

    public void DrawRect(Rectangle at, Color color)
    {
        color.a *= Opacity;
        if (!(color.a > 0)) return;
        var canvas = Canvas;
        SetPaint(color, SKBlendMode.SrcOver);
        paint.Color = color.ToSkia();
        paint.ColorFilter = null;
        canvas.DrawRect(Down(at), paint);
    }

    bool CanDraw(Sprite? sprite, Rectangle at) => sprite != null && !sprite.Picture.IsDestroyed && !at.IsEmpty && !IsOutside(at);

    /// <summary>Draws part of a picture, in the fastest way that suits its position, size, rotation and colour.</summary>
    void DrawPart(Sprite sprite, Rectangle part, Rectangle at, Color tint, bool flipX, bool flipY, Material? material)
    {
        tint.a *= Opacity;
        if (!(tint.a > 0)) return;
        var picture = sprite.Picture;
        // Screen pixels per unit along the picture's own axes.
        float across = MathF.Sqrt(space.ScaleX * space.ScaleX + space.SkewY * space.SkewY);
        float down = MathF.Sqrt(space.SkewX * space.SkewX + space.ScaleY * space.ScaleY);
        float width = picture.Size.X * across * at.Width / part.Width, height = picture.Size.Y * down * at.Height / part.Height;
        if (MayWait(tint.a) && !picture.Rasters.Prepare(width, height, mustFit: IsPhoto))
        {
            HasLeftOut = true;
            return;
        }
        var raster = picture.Rasters.Find(width, height, mustFit: IsPhoto, out bool fits);
        var from = Pixels(raster, picture, part);
        if (material is { Shader.Length: > 0 })
        {
            if (IsOnGpu || !material.OnlyColours)
            {
                DrawShaded(raster, from, at, at.Width / part.Width, tint, flipX, flipY, material);
                return;
            }
            raster = raster.In(material);
        }
        var blend = material is { Blend: Blend.Add } ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        if (blend == SKBlendMode.Plus && AddLight(raster, from, Stretch(from, at, flipX, flipY), tint)) return;
        bool isUpright = space.SkewX == 0 && space.SkewY == 0;
        bool isMirrored = (space.ScaleX * space.ScaleY - space.SkewX * space.SkewY < 0) != (flipX != flipY) || flipX || flipY;
        if (fits && isUpright && !isMirrored && space.ScaleX > 0 && (IsResting || !IsOnGpu) && IsWhole(from))
        {
            float left = MathF.Round(space.ScaleX * at.Left + space.TransX), top = MathF.Round(space.TransY - space.ScaleY * at.Top);
            float right = MathF.Round(space.ScaleX * at.Right + space.TransX);
            float bottom = MathF.Round(space.TransY - space.ScaleY * at.Bottom);
            if (JoinsNeighbours && (right - left != from.Width || bottom - top != from.Height))
                DrawJoined(raster, from, new(left, top, right, bottom), tint, blend);
            else DrawOnWholePixels(raster, from, left, top, tint, blend);
        }
        else if (IsOnGpu && !isMirrored && MathF.Abs(across * at.Width * from.Height - down * at.Height * from.Width) < 0.3f * from.Height
            && TextureAtlas.Holds(raster))
            DrawTurned(raster, from, at, across * at.Width / from.Width, across, tint, blend);
        else
            DrawStretched(raster, from, at, tint, flipX, flipY, blend, isUpright);
    }

    internal static SKRect Pixels(Raster raster, Picture picture, Rectangle part)
    {
        float x = raster.Pixels.Width / picture.Size.X, y = raster.Pixels.Height / picture.Size.Y;
        return new(part.Left * x, (picture.Size.Y - part.Top) * y, part.Right * x, (picture.Size.Y - part.Bottom) * y);
    }

    static bool IsWhole(SKRect rect) => IsWhole(rect.Left) && IsWhole(rect.Top) && IsWhole(rect.Right) && IsWhole(rect.Bottom);

    static bool IsWhole(float value) => MathF.Abs(value - MathF.Round(value)) < 0.01f;

    void DrawOnWholePixels(Raster raster, SKRect from, float x, float y, Color tint, SKBlendMode blend)
    {
        if (IsOnGpu && TextureAtlas.Holds(raster))
        {
            from.Offset(raster.PlaceOnPage);
            Batch(raster.Page!, from, new(1, 0, x, y), tint.ToSkia(), blend);
            return;
        }
        FlushBatch();
        var canvas = PixelCanvas;
        var image = Dip(raster, tint, blend);
        if (from.Width == image.Width && from.Height == image.Height) canvas.DrawImage(image, x, y, nearest, paint);
        else canvas.DrawImage(image, from, SKRect.Create(x, y, from.Width, from.Height), nearest, paint);
    }

    void DrawJoined(Raster raster, SKRect from, SKRect to, Color tint, SKBlendMode blend)
    {
        FlushBatch();
        var canvas = PixelCanvas;
        canvas.DrawImage(Dip(raster, tint, blend), from, to, nearest, paint);
    }

    /// <summary>Draws from the atlas with any rotation and a uniform scale.</summary>
    void DrawTurned(Raster raster, SKRect from, Rectangle at, float scale, float pixelsPerUnit, Color tint, SKBlendMode blend)
    {
        // A transparent pixel all around smooths the picture's edge.
        from.Inflate(1, 1);
        float cos = scale * space.ScaleX / pixelsPerUnit, sin = scale * space.SkewY / pixelsPerUnit;
        var corner = PixelAt(new(at.Left, at.Top));
        from.Offset(raster.PlaceOnPage);
        Batch(raster.Page!, from, new(cos, sin, corner.X - cos + sin, corner.Y - sin - cos), tint.ToSkia(), blend);
    }

    void DrawStretched(Raster raster, SKRect from, Rectangle at, Color tint, bool flipX, bool flipY, SKBlendMode blend, bool isUpright)
    {
        if (!IsOnGpu && !IsPhoto && DrawBent(raster, from, at, tint, flipX, flipY, blend)) return;
        bool isMuchSmaller = PixelsPerUnit * at.Width < from.Width * 0.55f;
        bool isPlain = !IsPhoto && !isMuchSmaller && blend == SKBlendMode.SrcOver;
        if (isPlain && DrawSmooth(raster, from, Stretch(from, at, flipX, flipY), tint)) return;
        var canvas = Canvas;
        if (flipX || flipY)
        {
            canvas.Save();
            canvas.Scale(flipX ? -1 : 1, flipY ? -1 : 1, at.Center.X, -at.Center.Y);
        }
        bool isOnPage = IsOnGpu && !isMuchSmaller && TextureAtlas.Holds(raster);
        if (isOnPage) SetPaint(tint, blend);
        var image = isOnPage ? raster.Page!.Image : Dip(raster, tint, blend);
        if (isOnPage) from.Offset(raster.PlaceOnPage);
        paint.IsAntialias = !isUpright && !raster.HasClearEdge;
        canvas.DrawImage(image, from, Down(at), isMuchSmaller ? shrunk : linear, paint);
        paint.IsAntialias = false;
        if (flipX || flipY) canvas.Restore();
    }

    /// <summary>Copies the picture in its current shape, if that has stayed the same for a few frames.</summary>
    bool DrawBent(Raster raster, SKRect from, Rectangle at, Color tint, bool flipX, bool flipY, SKBlendMode blend)
    {
        float across = at.Width / from.Width * (flipX ? -1 : 1), down = at.Height / from.Height * (flipY ? -1 : 1);
        var image = Dip(raster, tint, blend);
        var shape = new BentPixels.Shape(image, from, space.ScaleX * across, space.SkewY * across, space.SkewX * down, space.ScaleY * down);
        if (raster.Bent.Find(shape) is not { } pixels) return false;
        var corner = PixelAt(at.Center) - new Vector2(pixels.Width, pixels.Height) / 2;
        PixelCanvas.DrawImage(pixels, MathF.Round(corner.X), MathF.Round(corner.Y), nearest, paint);
        return true;
    }

    /// <summary>
    /// Prepares the paint, and returns the picture to draw with it in a colour. The GPU tints while drawing; on the CPU that is ten times
    /// slower than copying, so a tinted picture is cached.
    /// </summary>
    SKImage Dip(Raster raster, Color tint, SKBlendMode blend)
    {
        SetPaint(IsOnGpu ? tint : Color.White.WithAlpha(tint.a), blend);
        return IsOnGpu ? raster.Texture : IsWhite(tint) ? raster.Pixels : raster.Tinted(tint);
    }

    static bool IsWhite(Color tint) => tint.r >= 1 && tint.g >= 1 && tint.b >= 1;

    void SetPaint(Color tint, SKBlendMode blend)
    {
        paint.Color = SKColors.White.WithAlpha((byte)(Math.Clamp(tint.a, 0, 1) * 255 + 0.5f));
        paint.ColorFilter = IsWhite(tint) ? null : TintFilters.Find(tint.WithAlpha(1).ToSkia());
        paint.BlendMode = blend;
    }

    /// <summary>Draws a sprite as nine slices: its middle stretches, its borders keep their size.</summary>
    /// <param name="unitsPerPixel">Units of the current space per pixel of the picture: 1 on a canvas.</param>
    public void DrawSliced(Sprite? sprite, Rectangle at, Color tint, float unitsPerPixel = 1, bool fillsCentre = true,
        Material? material = null)
    {
        if (!CanDraw(sprite, at)) return;
        var stretched = sprite!.Border.IsNone ? sprite : sprite.Stretch(at.Size / unitsPerPixel, fillsCentre);
        DrawPart(stretched, stretched.Part, at, tint, false, false, material);
    }

    /// <summary>Tiles a sprite at its own size, starting at the lower left corner.</summary>
    public void DrawTiled(Sprite? sprite, Rectangle at, Color tint, float unitsPerPixel = 1, Material? material = null)
    {
        if (!CanDraw(sprite, at)) return;
        var size = sprite!.PixelSize * unitsPerPixel;
        JoinsNeighbours = true;
        for (float y = at.Bottom; y < at.Top - 1e-4f; y += size.Y)
            for (float x = at.Left; x < at.Right - 1e-4f; x += size.X)
            {
                float width = Math.Min(size.X, at.Right - x), height = Math.Min(size.Y, at.Top - y);
                var part = new Rectangle(sprite.Part.X, sprite.Part.Y, width / unitsPerPixel, height / unitsPerPixel);
                DrawPart(sprite, part, new(x, y, width, height), tint, false, false, material);
            }
        JoinsNeighbours = false;
    }

    // On the GPU, consecutive pictures from one atlas page share a draw call.

    static readonly SKSamplingOptions nearest = new(SKFilterMode.Nearest), linear = new(SKFilterMode.Linear),
        shrunk = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    readonly SKPaint batchPaint = new();
    AtlasPage? batchPage;
    SKBlendMode batchBlend;
    int batched;
    SKRect[] batchFrom = new SKRect[256];
    SKRotationScaleMatrix[] batchAt = new SKRotationScaleMatrix[256];
    SKColor[] batchColors = new SKColor[256];

    /// <summary>Adds part of an atlas page, placed in pixels, to the current batch.</summary>
    void Batch(AtlasPage page, SKRect from, SKRotationScaleMatrix at, SKColor color, SKBlendMode blend)
    {
        if (page != batchPage || blend != batchBlend) FlushBatch();
        (batchPage, batchBlend) = (page, blend);
        if (batched == batchFrom.Length)
        {
            Array.Resize(ref batchFrom, batched * 2);
            Array.Resize(ref batchAt, batched * 2);
            Array.Resize(ref batchColors, batched * 2);
        }
        batchFrom[batched] = from;
        batchAt[batched] = at;
        batchColors[batched++] = color;
    }

    void FlushBatch()
    {
        if (batched == 0) return;
        var (from, at, colors) = AtlasArrays.For(batched);
        int count = batched;
        batched = 0;
        Array.Copy(batchFrom, from, count);
        Array.Copy(batchAt, at, count);
        Array.Copy(batchColors, colors, count);
        Array.Clear(from, count, from.Length - count);
        Array.Clear(at, count, from.Length - count);
        batchPaint.BlendMode = batchBlend;
        // On whole pixels, filtering changes nothing, and it is free on the GPU.
        PixelCanvas.DrawAtlas(batchPage!.Image, from, at, colors, SKBlendMode.Modulate, linear, batchPaint);
    }
}
