using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A nine-slice picture at one size: its corners keep theirs, its edges and middle are stretched.</summary>
sealed class SlicedPicture : Picture
{
    readonly SliceSource source;
    readonly bool fillsCentre;

    public SlicedPicture(SliceSource source, Vector2 size, bool fillsCentre)
    {
        this.source = source;
        this.fillsCentre = fillsCentre;
        Name = source.Sprite.Name;
        Size = size;
    }

    public override Vector2 Size { get; }

    public override bool IsVector => source.Sprite.Picture.IsVector;

    /// <summary>The frame in which it was last requested.</summary>
    public int LastUsed { get; set; }

    internal override SKImage Render(int width, int height)
    {
        // A sliver, such as a nearly empty bar, is rounded up to a whole pixel, so its width doesn't tell the scale.
        float scale = Size.X >= 1 ? width / Size.X : height / Math.Max(Size.Y, 1);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Clear(SKColors.Transparent);
        var (image, part) = source.Render(scale);
        var border = source.Sprite.Border;
        // Borders that don't fit shrink together.
        float fit = Math.Min(1,
            Math.Min(Size.X / Math.Max(border.Left + border.Right, 1e-3f), Size.Y / Math.Max(border.Top + border.Bottom, 1e-3f))) * scale;
        Span<float> fromX = [part.Left, part.Left + border.Left * scale, part.Right - border.Right * scale, part.Right];
        Span<float> fromY = [part.Top, part.Top + border.Top * scale, part.Bottom - border.Bottom * scale, part.Bottom];
        // Whole pixels, so that no seam shows between the slices.
        Span<float> toX = [0, MathF.Round(border.Left * fit), width - MathF.Round(border.Right * fit), width];
        Span<float> toY = [0, MathF.Round(border.Top * fit), height - MathF.Round(border.Bottom * fit), height];
        for (int row = 0; row < 3; row++)
            for (int column = 0; column < 3; column++)
            {
                if (row == 1 && column == 1 && !fillsCentre) continue;
                var to = new SKRect(toX[column], toY[row], toX[column + 1], toY[row + 1]);
                var from = new SKRect(fromX[column], fromY[row], fromX[column + 1], fromY[row + 1]);
                // Half a pixel inwards, or the stretched middle would mix with the border beside it.
                if (column == 1 && from.Width > 1) from.Inflate(-0.5f, 0);
                if (row == 1 && from.Height > 1) from.Inflate(0, -0.5f);
                if (to.Width > 0 && to.Height > 0 && from.Width > 0 && from.Height > 0)
                    surface.Canvas.DrawImage(image, from, to, new SKSamplingOptions(SKFilterMode.Linear));
            }
        return surface.Snapshot();
    }
}

/// <summary>What the sizes of one nine-slice sprite share: its picture at the scale last used, and the sizes in use.</summary>
sealed class SliceSource(Sprite sprite)
{
    const int KeptSizes = 12, FramesUntilDropped = 60;

    readonly Lock drawing = new();
    readonly List<(Sprite Sprite, SlicedPicture Picture, bool FillsCentre)> sizes = [];
    SKImage? image;
    int width;

    public Sprite Sprite { get; } = sprite;

    /// <summary>The sprite's picture at a scale, and the sprite's part of it in pixels. Can run on any thread.</summary>
    public (SKImage Image, SKRect Part) Render(float scale)
    {
        var size = Sprite.Picture.Size;
        int wanted = Math.Max(1, (int)MathF.Round(size.X * scale));
        lock (drawing)
        {
            if (image is null || width != wanted)
            {
                image = Sprite.Picture.Render(wanted, Math.Max(1, (int)MathF.Round(size.Y * scale)));
                width = wanted;
            }
            float x = image.Width / size.X, y = image.Height / size.Y;
            var part = Sprite.Part;
            return (image, new(part.Left * x, (size.Y - part.Top) * y, part.Right * x, (size.Y - part.Bottom) * y));
        }
    }

    /// <summary>The sprite stretched to a size in its own pixels.</summary>
    public Sprite At(System.Numerics.Vector2 size, bool fillsCentre)
    {
        for (int i = 0; i < sizes.Count; i++)
        {
            var known = sizes[i];
            if (known.FillsCentre != fillsCentre || (known.Picture.Size - size).LengthSquared() > 1e-4f) continue;
            known.Picture.LastUsed = Rasters.Frame;
            return known.Sprite;
        }
        if (sizes.Count >= KeptSizes) DropUnused(Rasters.Frame - FramesUntilDropped);
        var picture = new SlicedPicture(this, size, fillsCentre) { LastUsed = Rasters.Frame };
        var composed = new Sprite(picture);
        sizes.Add((composed, picture, fillsCentre));
        return composed;
    }

    void DropUnused(int before)
    {
        for (int i = sizes.Count - 1; i >= 0; i--)
        {
            if (sizes[i].Picture.LastUsed >= before) continue;
            EngineObject.Destroy(sizes[i].Picture);
            sizes.RemoveAt(i);
        }
    }

    public void Drop() => DropUnused(int.MaxValue);
}
