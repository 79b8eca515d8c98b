using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Turns laid-out characters into blobs, which Skia draws in one call.</summary>
static class TextBlobs
{
    static readonly List<ushort> ids = [];
    static readonly List<SKPoint> places = [];

    /// <summary>The visible characters in a range that pass a test; null if there are none.</summary>
    public static SKTextBlob? Make(TextLayout layout, int from, int to, Func<int, bool>? includes = null)
    {
        var shaped = layout.Shaped!;
        var characters = layout.Characters;
        using var builder = new SKTextBlobBuilder();
        FontFace? face = null;
        float size = 0;
        for (int i = from; i < to; i++)
        {
            ref readonly var character = ref characters[i];
            if (!character.IsVisible || includes != null && !includes(i)) continue;
            bool isEllipsis = i == layout.EllipsisAt;
            var next = isEllipsis ? shaped.EllipsisFace : shaped.FaceOf(i);
            if (next != face || character.FontSize != size)
            {
                Flush(builder, face, size);
                (face, size) = (next, character.FontSize);
            }
            if (isEllipsis)
            {
                ids.Add(shaped.Ellipsis);
                places.Add(new(character.Left, -character.Baseline));
                continue;
            }
            foreach (var glyph in shaped.GlyphsOf(i))
            {
                ids.Add(glyph.Id);
                places.Add(new(character.Left + glyph.X * size, -(character.Baseline + glyph.Y * size)));
            }
        }
        Flush(builder, face, size);
        return builder.Build();
    }

    static void Flush(SKTextBlobBuilder builder, FontFace? face, float size)
    {
        if (face != null && ids.Count > 0)
        {
            using var font = new SKFont(face.Typeface, size)
            {
                Subpixel = true,
                LinearMetrics = true,
                Hinting = SKFontHinting.None,
                Edging = SKFontEdging.Antialias,
            };
            builder.AddPositionedRun(CollectionsMarshal.AsSpan(ids), font, CollectionsMarshal.AsSpan(places));
        }
        ids.Clear();
        places.Clear();
    }
}
