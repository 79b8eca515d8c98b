using Engine;

namespace Larkspur.Localisation;

/// <summary>The game's languages. The tables' columns have the same names.</summary>
public enum LocLanguages { English, French, German, Italian, Spanish }

public static class LocLanguagesInfo
{
    /// <summary>None so far.</summary>
    public static readonly IReadOnlySet<LocLanguages> RightToLeftLanguages = new HashSet<LocLanguages>();

    /// <summary>The game's languages by the device's language code.</summary>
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

/// <summary>What font tools need to know about a language.</summary>
public sealed record LanguageImportData(string CultureCode, int RenderMode = 4165, int Padding = 4);

public static class NativeSystemLocale
{
    /// <summary>The device's country as two capital letters; empty if it has none.</summary>
    public static string GetLocale()
    {
        string country = Device.Country;
        if (country.Length == 0) EngineLog.Warning("[GetSystemLanguage] Returned null or empty location value");
        return country;
    }
}
