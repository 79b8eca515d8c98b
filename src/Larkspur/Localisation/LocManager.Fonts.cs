using Larkspur.Utilities;
using static Larkspur.Localisation.LocDisplayStyleFontInfo;

namespace Larkspur.Localisation;

// Each language's fonts and their materials.
public sealed partial class LocManager
{
    static readonly LocalisationTextDisplayStyleTypes[] styles = Enum.GetValues<LocalisationTextDisplayStyleTypes>();

    public StandardLocFontInfo? GetTextLocDisplayStyleInfo(LocalisationTextDisplayStyleTypes _style) =>
        GetTextLocDisplayStyleInfo(CurrentLanguage, _style);

    public StandardLocFontInfo? GetTextLocDisplayStyleInfo(LocLanguages _language, LocalisationTextDisplayStyleTypes _style) =>
        FontsOf(_language, _style)?.standardFontInfo is { font.ResourceKey.Length: > 0 } info ? info : null;

    public StandardLocFontInfo? GetTextLocDisplayStyleInfoOrDefault(LocalisationTextDisplayStyleTypes _style) =>
        GetTextLocDisplayStyleInfoOrDefault(CurrentLanguage, _style);

    /// <summary>The style's font, else the language's default, else that of English.</summary>
    public StandardLocFontInfo? GetTextLocDisplayStyleInfoOrDefault(LocLanguages _language, LocalisationTextDisplayStyleTypes _style) =>
        FindOrDefault(GetTextLocDisplayStyleInfo, _language, _style);

    public RichTextLocFontInfo? GetTextMeshLocDisplayStyleInfo(LocalisationTextDisplayStyleTypes _style) =>
        GetTextMeshLocDisplayStyleInfo(CurrentLanguage, _style);

    public RichTextLocFontInfo? GetTextMeshLocDisplayStyleInfo(LocLanguages _language, LocalisationTextDisplayStyleTypes _style) =>
        FontsOf(_language, _style)?.richTextFontInfo is { font.ResourceKey.Length: > 0 } info ? info : null;

    public RichTextLocFontInfo? GetTextMeshLocDisplayStyleInfoOrDefault(LocalisationTextDisplayStyleTypes _style) =>
        GetTextMeshLocDisplayStyleInfoOrDefault(CurrentLanguage, _style);

    /// <inheritdoc cref="GetTextLocDisplayStyleInfoOrDefault(LocLanguages, LocalisationTextDisplayStyleTypes)"/>
    public RichTextLocFontInfo? GetTextMeshLocDisplayStyleInfoOrDefault(LocLanguages _language, LocalisationTextDisplayStyleTypes _style) =>
        FindOrDefault(GetTextMeshLocDisplayStyleInfo, _language, _style);

    static T? FindOrDefault<T>(Func<LocLanguages, LocalisationTextDisplayStyleTypes, T?> _find, LocLanguages _language,
        LocalisationTextDisplayStyleTypes _style) where T : class =>
        _find(_language, _style)
        ?? _find(_language, LocalisationTextDisplayStyleTypes.Default)
        ?? _find(LocLanguages.English, LocalisationTextDisplayStyleTypes.Default);

    public void FetchLocAssetsForLanguage(LocLanguages _language, out Dictionary<string, List<FontResourceRef>> _fonts,
        out Dictionary<string, List<RichTextFontResourceRef>> _richTextFonts,
        out Dictionary<string, List<MaterialResourceRef>> _materials) =>
        FetchLocAssetsForLanguages([_language], out _fonts, out _richTextFonts, out _materials);

    /// <summary>The assets that languages need, by content key, with all references to each.</summary>
    public void FetchLocAssetsForLanguages(IEnumerable<LocLanguages> _languages, out Dictionary<string, List<FontResourceRef>> _fonts,
        out Dictionary<string, List<RichTextFontResourceRef>> _richTextFonts, out Dictionary<string, List<MaterialResourceRef>> _materials)
    {
        (_fonts, _richTextFonts, _materials) = ([], [], []);
        foreach (var language in _languages)
            foreach (var style in styles)
            {
                if (GetTextLocDisplayStyleInfo(language, style) is { } standard)
                    AddReference(_fonts, standard.font, standard.font.ResourceKey);
                if (GetTextMeshLocDisplayStyleInfo(language, style) is not { } rich) continue;
                AddReference(_richTextFonts, rich.font, rich.font.ResourceKey);
                AddReference(_materials, rich.normalMaterial, rich.normalMaterial.ResourceKey);
                AddReference(_materials, rich.strokedMaterial, rich.strokedMaterial.ResourceKey);
                AddReference(_materials, rich.underlinedMaterial, rich.underlinedMaterial.ResourceKey);
            }
    }

    static void AddReference<T>(Dictionary<string, List<T>> _byKey, T _reference, string _key)
    {
        if (_key.Length == 0) return;
        if (!_byKey.TryGetValue(_key, out var references)) _byKey[_key] = references = [];
        references.Add(_reference);
    }

    LocDisplayStyleFontInfo? FontsOf(LocLanguages _language, LocalisationTextDisplayStyleTypes _style) =>
        locLanguageToLocStyleTypesDict.GetValueOrDefault(_language.ToString())?.GetValueOrDefault(_style.ToString());

    /// <summary>Releases what only the old language uses, and loads what the new one needs, one asset at a time.</summary>
    async Task ResolveNewLanguageAssetsResources(LocLanguages _old, LocLanguages _new)
    {
        FetchLocAssetsForLanguage(_new, out var fonts, out var richTextFonts, out var materials);
        if (_old != LocLanguages.English || _new != LocLanguages.English)
        {
            FetchLocAssetsForLanguage(_old, out var oldFonts, out var oldRichTextFonts, out var oldMaterials);
            foreach (var (key, references) in oldFonts) if (!fonts.ContainsKey(key)) references[0].FreeAsset();
            foreach (var (key, references) in oldRichTextFonts) if (!richTextFonts.ContainsKey(key)) references[0].FreeAsset();
            foreach (var (key, references) in oldMaterials) if (!materials.ContainsKey(key)) references[0].FreeAsset();
        }
        foreach (var references in fonts.Values) await references[0].LoadAsset();
        foreach (var references in richTextFonts.Values) await references[0].LoadAsset();
        foreach (var references in materials.Values) await references[0].LoadAsset();
    }

    /// <summary>Which of a font's three materials a label shows.</summary>
    public enum FontStyles { Normal, Stroked, Underlined }

    /// <summary>One language's fonts by the names of display styles.</summary>
    public sealed class LocDisplayStyleTypeToLocDisplayStyleInfoDict : SerialisableDictionary<string, LocDisplayStyleFontInfo>;

    /// <summary>Fonts by the names of languages.</summary>
    public sealed class LocLanguageToLocStyleTypesDict : SerialisableDictionary<string, LocDisplayStyleTypeToLocDisplayStyleInfoDict>;
}
