using SkiaSharp;

namespace Engine;

/// <summary>What the sizes of one nine-slice sprite share: its picture at the scale last used, and the sizes in use.</summary>
sealed class SliceSource(Sprite sprite)
{
    const int KeptSizes = 12, FramesUntilDropped = 60;

    readonly Lock drawing = new();
    readonly List<(Sprite Sprite, SlicedPicture Picture, bool FillsCentre)> sizes = [];
    SKImage? image;
    int width;

    public Sprite Sprite { get; } = sprite;

    /// <summary>The sprite's picture at a scale, and its part in pixels of that. Runs on any thread.</summary>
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
