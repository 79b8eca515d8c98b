using SkiaSharp;

namespace Engine;

// On the graphics card, neighbours from one page of the atlas are drawn together.
public sealed partial class Painter
{
    static readonly SKSamplingOptions nearest = new(SKFilterMode.Nearest), linear = new(SKFilterMode.Linear), shrunk = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    readonly SKPaint batchPaint = new();
    AtlasPage? batchPage;
    SKBlendMode batchBlend;
    int batched;
    SKRect[] batchFrom = new SKRect[256];
    SKRotationScaleMatrix[] batchAt = new SKRotationScaleMatrix[256];
    SKColor[] batchColors = new SKColor[256];

    /// <summary>Draws a part of an atlas page in pixels, now or together with what follows.</summary>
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
        // On whole pixels filtering changes nothing, and the graphics card does it for free.
        PixelCanvas.DrawAtlas(batchPage!.Image, from, at, colors, SKBlendMode.Modulate, linear, batchPaint);
    }
}
