using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A picture made of pixels: a PNG or JPEG file, or what a camera saw.</summary>
public sealed class BitmapPicture : Picture
{
    readonly SKImage pixels;

    /// <summary>Takes over the image and frees it when the picture is destroyed.</summary>
    public BitmapPicture(SKImage pixels, string name = "")
    {
        this.pixels = pixels;
        Name = name;
    }

    /// <exception cref="ContentException">It is no picture, or only a part of one.</exception>
    public static BitmapPicture FromFile(Stream file, string name)
    {
        using var data = SKData.Create(file);
        using var reader = SKCodec.Create(data) ?? throw new ContentException("The file is no PNG or JPEG picture.", name);
        var pixels = new SKBitmap(new SKImageInfo(reader.Info.Width, reader.Info.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        var result = reader.GetPixels(pixels.Info, pixels.GetPixels());
        if (result != SKCodecResult.Success) throw new ContentException($"The picture is damaged ({result}): save or copy it again.", name);
        pixels.SetImmutable();      // so the image shares its memory
        return new(SKImage.FromBitmap(pixels), name);
    }

    public override Vector2 Size => new(pixels.Width, pixels.Height);

    public SKImage Pixels => pixels;

    internal override SKImage Render(int width, int height)
    {
        // Never beyond its own size: the graphics card enlarges as well as we would.
        if (width >= pixels.Width && height >= pixels.Height) return pixels;
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.DrawImage(pixels, new SKRect(0, 0, width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    /// <summary>The colour at a pixel, counted from the lower left corner; clear outside.</summary>
    public Color GetPixel(int x, int y)
    {
        using var map = pixels.PeekPixels();
        return map != null && x >= 0 && y >= 0 && x < pixels.Width && y < pixels.Height ? Color.FromSkia(map.GetPixelColor(x, pixels.Height - 1 - y)) : Color.Clear;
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
        pixels.Dispose();
    }
}
