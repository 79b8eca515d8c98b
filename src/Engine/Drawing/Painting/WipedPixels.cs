using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Does what the shader "Wipe" does, without running it for every pixel: the pattern is stretched once, and after that nearly all
/// pixels are either left alone or copied in runs.
/// </summary>
static class WipedPixels
{
    public const string Shader = "Wipe";

    /// <summary>Half the width of the soft edge, in greys from 0 to 1.</summary>
    const float Edge = 0.02f;

    static (Sprite? Pattern, SKRect Place, SKMatrix Space, SKRectI Within) stretchedFor;
    static SKBitmap? greys;

    /// <returns>False unless the picture is a single pixel, or is untinted and lines up with the screen's pixels.</returns>
    public static bool Draw(
        SKPixmap screen, SKRectI within, SKImage picture, SKRect from, SKRect place, in SKMatrix space, Color tint, Material material)
    {
        var covered = SKRectI.Round(space.MapRect(place));
        bool isPlain = picture is { Width: 1, Height: 1 };
        bool isOnPixels = space is { ScaleX: > 0, ScaleY: > 0 } && tint == Color.White
            && SKRectI.Round(from) == SKRectI.Create(covered.Size);
        if (!isPlain && !isOnPixels || screen.BytesPerPixel != 4 || material.GetSprite("_TransitionTexture") is not { } pattern)
            return false;
        using var source = picture.PeekPixels();
        if (source is null || source.ColorType != screen.ColorType || source.GetPixelColor(0, 0).Alpha < 255) return false;
        within.Intersect(covered);
        if (within.IsEmpty) return true;

        Span<byte> shares = stackalloc byte[256];
        var (lastCovered, lastTouched) = FindShares(material.GetFloat("_Cutoff"), shares);
        if (lastTouched < 0) return true;
        var order = Stretch(pattern, place, space, within);
        uint plain = PixelOf(source.GetPixelColor(0, 0), tint, screen.ColorType);
        for (int y = within.Top; y < within.Bottom; y++)
        {
            var to = RowOf(screen, y).Slice(within.Left, within.Width);
            var pixels = isPlain ? default : RowOf(source, y - covered.Top).Slice(within.Left - covered.Left, within.Width);
            var row = order.GetPixelSpan().Slice((y - within.Top) * order.RowBytes, within.Width);
            for (int x = 0; x < row.Length;)
            {
                byte grey = row[x];
                int run = 1;
                if (grey > lastTouched) run = RunOf(row[x..], lastTouched + 1, 255);
                else if (grey > lastCovered) to[x] = Mix(to[x], isPlain ? plain : pixels[x], shares[grey]);
                else if (isPlain) to.Slice(x, run = RunOf(row[x..], 0, lastCovered)).Fill(plain);
                else pixels.Slice(x, run = RunOf(row[x..], 0, lastCovered)).CopyTo(to[x..]);
                x += run;
            }
        }
        return true;
    }

    /// <summary>
    /// How far each grey is covered, from 0 to 255; the lightest grey that is fully covered, and the lightest covered at all.
    /// </summary>
    static (int LastCovered, int LastTouched) FindShares(float cutoff, Span<byte> shares)
    {
        float front = cutoff * (1 + 2 * Edge) - Edge;
        for (int grey = 0; grey < shares.Length; grey++)
        {
            float share = Math.Clamp((front - grey / 255f + Edge) / (2 * Edge), 0, 1);
            shares[grey] = (byte)MathF.Round(255 * share * share * (3 - 2 * share));
        }
        return (shares.LastIndexOf((byte)255), shares.LastIndexOfAnyExcept((byte)0));
    }

    static int RunOf(ReadOnlySpan<byte> row, int darkest, int lightest) =>
        row.IndexOfAnyExceptInRange((byte)darkest, (byte)lightest) is >= 0 and int end ? end : row.Length;

    static Span<uint> RowOf(SKPixmap pixels, int y) =>
        MemoryMarshal.Cast<byte, uint>(pixels.GetPixelSpan().Slice(y * pixels.RowBytes, pixels.Width * 4));

    /// <summary>Blends two of the four channels at a time.</summary>
    static uint Mix(uint below, uint above, uint share)
    {
        const uint Even = 0x00FF00FF;
        share += share >> 7;
        uint even = (below & Even) * (256 - share) + (above & Even) * share >> 8 & Even;
        uint odd = (below >> 8 & Even) * (256 - share) + (above >> 8 & Even) * share & ~Even;
        return even | odd;
    }

    static uint PixelOf(SKColor own, Color tint, SKColorType type)
    {
        var (red, green, blue) = ((uint)(own.Red * tint.r + 0.5f), (uint)(own.Green * tint.g + 0.5f), (uint)(own.Blue * tint.b + 0.5f));
        return 0xFF000000 | green << 8 | (type == SKColorType.Bgra8888 ? red << 16 | blue : blue << 16 | red);
    }

    /// <summary>The pattern's grey for each pixel. Only the latest is kept: one wipe runs at a time.</summary>
    static SKBitmap Stretch(Sprite pattern, SKRect place, in SKMatrix space, SKRectI within)
    {
        if (greys != null && stretchedFor == (pattern, place, space, within)) return greys;
        stretchedFor = (pattern, place, space, within);
        greys?.Dispose();
        greys = new(new SKImageInfo(within.Width, within.Height, SKColorType.Gray8, SKAlphaType.Opaque));
        using var canvas = new SKCanvas(greys);
        using var shader = Engine.Shader.Stretch(pattern, place);
        using var paint = new SKPaint { Shader = shader, BlendMode = SKBlendMode.Src };
        canvas.Translate(-within.Left, -within.Top);
        canvas.Concat(in space);
        canvas.DrawPaint(paint);
        return greys;
    }
}
