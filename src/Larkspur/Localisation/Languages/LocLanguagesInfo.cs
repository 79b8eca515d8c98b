namespace Larkspur.Localisation;

public static class LocLanguagesInfo
{
    /// <summary>None so far.</summary>
    public static readonly IReadOnlySet<LocLanguages> RightToLeftLanguages = new HashSet<LocLanguages>();

    /// <summary>The game's languages by the code that the device gives them.</summary>
    public static readonly IReadOnlyDictionary<string, LocLanguages> SystemLangToLocLang = new Dictionary<string, LocLanguages>
    {
        ["en"] = LocLanguages.English,
        ["fr"] = LocLanguages.French,
        ["de"] = LocLanguages.German,
        ["it"] = LocLanguages.Italian,
        ["es"] = LocLanguages.Spanish,
    };

    public static readonly IReadOnlyDictionary<LocLanguages, LanguageImportData> LocLanguageToImportInfo =
        SystemLangToLocLang.ToDictionary(l => l.Value, l => new LanguageImportData(l.Key));
}
