using Engine;
using SkiaSharp;

namespace Play;

/// <summary>Arranges a series of pictures in rows on one sheet, to show motion.</summary>
sealed class Film(int count, int width, int height)
{
    readonly int columns = (int)MathF.Ceiling(MathF.Sqrt(count));
    readonly List<BitmapPicture> pictures = [];

    public void Add(BitmapPicture picture) => pictures.Add(picture);

    public byte[] ToPng()
    {
        if (pictures is [var only]) return only.ToPng();
        int rows = (pictures.Count + columns - 1) / columns;
        using var sheet = SKSurface.Create(new SKImageInfo(columns * width, rows * height));
        for (int i = 0; i < pictures.Count; i++)
            sheet.Canvas.DrawImage(pictures[i].Pixels, i % columns * width, i / columns * height,
                new SKSamplingOptions(SKFilterMode.Nearest));
        using var image = sheet.Snapshot();
        return new BitmapPicture(image).ToPng();
    }
}
