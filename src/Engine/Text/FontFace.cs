using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>One weight of a typeface, ready for shaping and drawing. All measurements are fractions of the font size.</summary>
sealed class FontFace
{
    // No ligatures, so that spacing and reveals treat all letters alike.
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

    /// <summary>Measured upwards from the baseline, so below 0.</summary>
    public float UnderlineTop { get; }

    public float UnderlineThickness { get; }

    public bool Has(int codePoint) => GlyphOf(codePoint) != 0;

    /// <summary>0 if the face has none.</summary>
    public ushort GlyphOf(int codePoint) => measured.GetGlyph(codePoint);

    public float AdvanceOf(ushort glyph) => measured.GetGlyphWidths([glyph])[0] / size;

    /// <summary>Shapes a buffer in place.</summary>
    public void Shape(HarfBuzzSharp.Buffer buffer) => font.Shape(buffer, features);

    /// <summary>Converts a measurement of the shaped buffer to a fraction of the font size.</summary>
    public float Measure(int units) => units * unit;
}

/// <summary>Finds and caches the typefaces that text uses.</summary>
static class FontFaces
{
    public const string DefaultFamily = "OpenSans";

    static readonly Lock guard = new();
    static readonly Dictionary<(string, FontWeight, bool), FontFace?> known = [];
    static readonly Dictionary<int, FontFace?> systemFaces = [];
    static readonly FontWeight[] weights = Enum.GetValues<FontWeight>();

    /// <summary>The face for a character: the font's own, else one of its fallbacks, else any that has the character.</summary>
    public static FontFace For(FontAsset? font, FontWeight weight, bool isItalic, int codePoint)
    {
        var own = Get(font.OrNull()?.Family ?? DefaultFamily, weight, isItalic) ?? Get(DefaultFamily, weight, isItalic)!;
        if (own.Has(codePoint)) return own;
        foreach (var fallback in font.OrNull()?.Fallbacks ?? [])
            if (fallback != null && Get(fallback.Family, weight, isItalic) is { } face && face.Has(codePoint)) return face;
        var usual = Get(DefaultFamily, weight, isItalic)!;
        return usual.Has(codePoint) ? usual : OfSystem(codePoint) ?? own;
    }

    static FontFace? Get(string family, FontWeight weight, bool isItalic)
    {
        lock (guard)
        {
            if (known.TryGetValue((family, weight, isItalic), out var face)) return face;
            face = Load(family, weight, isItalic) ?? (isItalic ? Load(family, weight, false) : null);
            if (face is null && family == DefaultFamily)
                throw new FileNotFoundException($"The typeface {family} is missing in {Folder}: build the program anew.");
            if (face is null) EngineLog.Error($"There is no typeface {family} in {Folder}; its text is written in {DefaultFamily}.");
            return known[(family, weight, isItalic)] = face;
        }
    }

    static string Folder => Path.Combine(AppContext.BaseDirectory, "fonts");

    static FontFace? Load(string family, FontWeight weight, bool isItalic)
    {
        foreach (var near in weights.OrderBy(w => Math.Abs(w - weight)))
        {
            string style = !isItalic ? near.ToString() : near == FontWeight.Regular ? "Italic" : near + "Italic";
            string path = Path.Combine(Folder, $"{family}-{style}.ttf");
            if (File.Exists(path) && SKTypeface.FromFile(path) is { } typeface) return new FontFace(typeface);
        }
        return null;
    }

    static FontFace? OfSystem(int codePoint)
    {
        lock (guard)
        {
            if (systemFaces.TryGetValue(codePoint, out var face)) return face;
            var match = SKFontManager.Default.MatchCharacter(codePoint);
            if (match is not null)
                face = systemFaces.Values.FirstOrDefault(f => f?.Typeface.FamilyName == match.FamilyName) ?? new FontFace(match);
            return systemFaces[codePoint] = face;
        }
    }
}

/// <summary>
/// A typeface, named after its files in the program's "fonts" folder: "OpenSans" stands for OpenSans-Regular.ttf,
/// OpenSans-BoldItalic.ttf and so on. Missing characters come from its fallbacks, then from the game's own typeface,
/// then from the system.
/// </summary>
public sealed class FontAsset : SettingsAsset
{
    public string Family = FontFaces.DefaultFamily;

    public FontAsset[] Fallbacks = [];
}

/// <summary>How heavy letters are. A typeface that lacks a weight uses the nearest one.</summary>
public enum FontWeight { Light = 300, Regular = 400, Medium = 500, SemiBold = 600, Bold = 700, ExtraBold = 800 }
