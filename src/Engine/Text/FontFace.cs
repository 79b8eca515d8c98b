using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>One weight of a typeface, ready for shaping and drawing. All measures are shares of the font size.</summary>
sealed class FontFace
{
    // Each letter keeps its own picture, so that spacing and reveals treat letters alike.
    static readonly Feature[] features = [Feature.Parse("-liga"), Feature.Parse("-clig")];

    const float size = 1000;        // measured large, so that nothing is rounded

    readonly Font font;
    readonly SKFont measured;
    readonly float unit;

    public FontFace(SKTypeface typeface)
    {
        Typeface = typeface;
        using var stream = typeface.OpenStream(out int index);
        using var blob = stream.ToHarfBuzzBlob();
        var face = new Face(blob, index) { UnitsPerEm = typeface.UnitsPerEm };
        font = new Font(face);
        font.SetScale(typeface.UnitsPerEm, typeface.UnitsPerEm);
        font.SetFunctionsOpenType();
        unit = 1f / typeface.UnitsPerEm;

        measured = new SKFont(typeface, size) { Hinting = SKFontHinting.None, LinearMetrics = true };
        var metrics = measured.Metrics;
        Ascent = -metrics.Ascent / size;
        Descent = metrics.Descent / size;
        Gap = metrics.Leading / size;
        UnderlineTop = -(metrics.UnderlinePosition ?? size * 0.1f) / size;
        UnderlineThickness = (metrics.UnderlineThickness ?? size * 0.05f) / size;
    }

    public SKTypeface Typeface { get; }

    /// <summary>From the baseline up to the top of the line.</summary>
    public float Ascent { get; }

    /// <summary>From the baseline down to the bottom of the line.</summary>
    public float Descent { get; }

    /// <summary>Between this line and the next.</summary>
    public float Gap { get; }

    /// <summary>Upwards from the baseline, so below 0.</summary>
    public float UnderlineTop { get; }

    public float UnderlineThickness { get; }

    public bool Has(int codePoint) => GlyphOf(codePoint) != 0;

    /// <summary>0 when the face has none.</summary>
    public ushort GlyphOf(int codePoint) => measured.GetGlyph(codePoint);

    public float AdvanceOf(ushort glyph) => measured.GetGlyphWidths([glyph])[0] / size;

    /// <summary>Shapes a buffer in place.</summary>
    public void Shape(HarfBuzzSharp.Buffer buffer) => font.Shape(buffer, features);

    /// <summary>Turns a measure of the shaped buffer into a share of the font size.</summary>
    public float Measure(int units) => units * unit;
}
