using Engine;

namespace Larkspur.Localisation;

/// <summary>The languages of the game. The tables' columns bear these names.</summary>
public enum LocLanguages { English, French, German, Italian, Spanish }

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

/// <summary>What tools that make fonts need to know of a language.</summary>
public sealed record LanguageImportData(string CultureCode, int RenderMode = 4165, int Padding = 4);

public static class NativeSystemLocale
{
    /// <summary>The country that the device is set to, as two capitals; empty when it has none.</summary>
    public static string GetLocale()
    {
        string country = Device.Country;
        if (country.Length == 0) EngineLog.Warning("[GetSystemLanguage] Returned null or empty location value");
        return country;
    }
}
