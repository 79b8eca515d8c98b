using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Something drawn once and shown often: a vector drawing, a photo, a camera's view. Sprites show it, whole or in part. Whoever
/// created or loaded it must destroy it, which also frees everything rendered from it.
/// </summary>
public abstract class Picture : EngineObject
{
    RasterSet? rasters;

    /// <summary>Width and height in its own pixels.</summary>
    public abstract Vector2 Size { get; }

    /// <summary>Whether it can be redrawn at another size without losing sharpness.</summary>
    public virtual bool IsVector => false;

    internal RasterSet Rasters => rasters ??= new(this);

    /// <summary>Frees its pixels, for a picture that won't be shown for a while. It is redrawn when it is shown again.</summary>
    public void ForgetPixels()
    {
        if (rasters != null) Engine.Rasters.Forget(rasters);
    }

    /// <summary>Renders the whole picture at this many pixels. Can be called on any thread.</summary>
    internal abstract SKImage Render(int width, int height);

    /// <summary>True if <see cref="Render"/> returned the picture's own pixels, which the caller must not free.</summary>
    internal virtual bool Keeps(SKImage rendered) => false;

    private protected override void DestroyNow()
    {
        IsDestroyed = true;
        ForgetPixels();
    }
}

/// <summary>A picture made of pixels: a PNG or JPEG file, or a camera's view.</summary>
public sealed class BitmapPicture : Picture
{
    readonly SKImage pixels;

    /// <summary>It may be destroyed while another thread draws it at a new size.</summary>
    readonly Lock reading = new();

    /// <summary>Takes ownership of the image.</summary>
    public BitmapPicture(SKImage pixels, string name = "")
    {
        this.pixels = pixels;
        Name = name;
    }

    /// <exception cref="ContentException">The file isn't a picture, or is incomplete.</exception>
    public static BitmapPicture FromFile(Stream file, string name)
    {
        using var data = SKData.Create(file);
        using var reader = SKCodec.Create(data) ?? throw new ContentException("The file isn't a PNG or JPEG picture.", name);
        using var pixels =
            new SKBitmap(new SKImageInfo(reader.Info.Width, reader.Info.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        var result = reader.GetPixels(pixels.Info, pixels.GetPixels());
        if (result != SKCodecResult.Success) throw new ContentException($"The picture is damaged ({result}): save or copy it again.", name);
        return new(SKImage.FromEncodedData(data), name);       // it stays compressed until it is shown, as most rarely are
    }

    /// <summary>One pixel, to be stretched.</summary>
    public static BitmapPicture Plain(Color color)
    {
        using var surface = SKSurface.Create(new SKImageInfo(1, 1, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Clear(color.ToSkia());
        return new(surface.Snapshot());
    }

    public override Vector2 Size => new(pixels.Width, pixels.Height);

    public SKImage Pixels => pixels;

    internal override SKImage Render(int width, int height)
    {
        lock (reading) return IsDestroyed ? pixels : Shrink(width, height);
    }

    SKImage Shrink(int width, int height)
    {
        // Never above its own size: the GPU scales up just as well.
        if (width >= pixels.Width && height >= pixels.Height) return pixels.IsLazyGenerated ? pixels.ToRasterImage(true) : pixels;
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.DrawImage(pixels, new SKRect(0, 0, width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Nearest));
        return surface.Snapshot();
    }

    /// <summary>The colour at a pixel, counted from the lower left corner; transparent outside.</summary>
    public Color GetPixel(int x, int y)
    {
        using var unpacked = pixels.IsLazyGenerated ? pixels.ToRasterImage(true) : null;
        using var map = (unpacked ?? pixels).PeekPixels();
        return map != null && x >= 0 && y >= 0 && x < pixels.Width && y < pixels.Height
            ? Color.FromSkia(map.GetPixelColor(x, pixels.Height - 1 - y))
            : Color.Clear;
    }

    /// <summary>A blurred copy, which the caller owns.</summary>
    /// <param name="blur">How far colours spread, in its own pixels.</param>
    public BitmapPicture Blurred(float blur) => new(Blur(pixels, blur), Name);

    /// <summary>Blurs a small copy and scales it up, which looks the same and is many times faster.</summary>
    internal static SKImage Blur(SKImage sharp, float blur)
    {
        float shrink = Math.Clamp(blur / 2, 1, 8);
        var sampling = new SKSamplingOptions(SKFilterMode.Linear);
        var info = new SKImageInfo(sharp.Width, sharp.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var small =
            SKSurface.Create(info.WithSize(Math.Max(1, (int)(info.Width / shrink)), Math.Max(1, (int)(info.Height / shrink))));
        small.Canvas.DrawImage(sharp, small.Canvas.DeviceClipBounds, sampling);
        using var shrunk = small.Snapshot();
        using var filter = SKImageFilter.CreateBlur(blur / shrink, blur / shrink, SKShaderTileMode.Clamp, null, shrunk.Info.Rect);
        using var paint = new SKPaint { ImageFilter = filter, BlendMode = SKBlendMode.Src };
        small.Canvas.DrawImage(shrunk, 0, 0, sampling, paint);
        using var soft = small.Snapshot();
        using var large = SKSurface.Create(info);
        large.Canvas.DrawImage(soft, info.Rect, sampling);
        return large.Snapshot();
    }

    /// <summary>A copy that fades towards its edges, so that nothing in it looks cut off. The caller owns it.</summary>
    /// <param name="share">The fraction of its width that the fade takes.</param>
    public BitmapPicture WithSoftEdge(float share)
    {
        using var surface =
            SKSurface.Create(new SKImageInfo(pixels.Width, pixels.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        float fade = pixels.Width * share;
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, fade / 4);
        using var paint = new SKPaint { MaskFilter = blur };
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.DrawRoundRect(
            SKRect.Inflate(SKRect.Create(pixels.Width, pixels.Height), -fade / 2, -fade / 2), 2 * fade, 2 * fade, paint);
        (paint.MaskFilter, paint.BlendMode) = (null, SKBlendMode.SrcIn);
        surface.Canvas.DrawImage(pixels, 0, 0, new SKSamplingOptions(SKFilterMode.Nearest), paint);
        return new(surface.Snapshot(), Name);
    }

    public byte[] ToPng()
    {
        using var data = pixels.Encode(SKEncodedImageFormat.Png, 90);
        return data.ToArray();
    }

    internal override bool Keeps(SKImage rendered) => ReferenceEquals(rendered, pixels);

    private protected override void DestroyNow()
    {
        base.DestroyNow();
        lock (reading) pixels.Dispose();
    }
}

/// <summary>Shown in place of a picture that can't be read.</summary>
static class MissingPicture
{
    const string Drawing = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 108 108">
          <rect x="12" y="12" width="84" height="84" rx="16" fill="#9A93B8" fill-opacity="0.5" stroke="#565488" stroke-width="4"/>
          <path d="M38 38l32 32M70 38l-32 32" stroke="#565488" stroke-width="6" stroke-linecap="round"/>
        </svg>
        """;

    static Sprite? made;

    /// <summary>Reads the drawing only to warm up the reader. Can run on any thread.</summary>
    public static void Rehearse() => VectorFile.Read(Encoding.UTF8.GetBytes(Drawing), "Rehearsal").ReadShapes(null).Dispose();

    public static Sprite Sprite =>
        made.OrNull()
            ?? (made = new(new VectorPicture(new MemoryStream(Encoding.UTF8.GetBytes(Drawing)), "Missing picture")) { OwnsPicture = true });
}

/// <summary>
/// Makes sprites from picture files. A drawing's root element says how to use it: <c>data-pixels-per-unit="128"</c>,
/// <c>data-pivot="0.5 0"</c>, <c>data-border="left top right bottom"</c> (the margins that keep their size when the picture is
/// stretched). Other pictures use the defaults of <see cref="Sprite"/>.
/// </summary>
static class PictureFile
{
    public static readonly string[] Endings = [".svg", ".png", ".jpg", ".jpeg"];

    /// <exception cref="ContentException">The file isn't a picture, or its root element has an invalid value.</exception>
    public static Sprite Read(byte[] content, string path)
    {
        string name = Path.GetFileNameWithoutExtension(path);
        if (!path.EndsWith(".svg", StringComparison.OrdinalIgnoreCase))
            return new(BitmapPicture.FromFile(new MemoryStream(content), path)) { Name = name, OwnsPicture = true };
        var file = VectorFile.Read(content, path);
        return new(new VectorPicture(file), null, file.Pivot, file.PixelsPerUnit, file.Border) { Name = name, OwnsPicture = true };
    }
}
