using SkiaSharp;

namespace Engine;

/// <summary>Finds and keeps the typefaces that text is written in.</summary>
static class FontFaces
{
    public const string DefaultFamily = "OpenSans";

    static readonly Lock guard = new();
    static readonly Dictionary<(string, FontWeight, bool), FontFace?> known = [];
    static readonly Dictionary<int, FontFace?> systemFaces = [];
    static readonly FontWeight[] weights = Enum.GetValues<FontWeight>();

    /// <summary>The face for a character: the font's own, else that of its fallbacks, else whatever can write it.</summary>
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
            if (face is null && family == DefaultFamily) throw new FileNotFoundException($"The typeface {family} is missing in {Folder}: build the program anew.");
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
