using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

/// <summary>
/// Holds the game's texts and the language in force. Nearly all of it is static; the component in the first scene carries
/// what is authored: the languages that are offered, and the fonts of each.
/// </summary>
public sealed partial class LocManager : Component
{
    public const string LocStringsTableFullFileName = "Loc_Strings.csv";
    public const string SelectedLanguagePlayerPrefKey = "CurrentLanguage";

    static LocManager? instance;

    [Authored] LocManagerSettings locManagerSettings = new();
    [Authored] LocLanguageToLocStyleTypesDict locLanguageToLocStyleTypesDict = [];

    /// <exception cref="InvalidOperationException">No scene has the component.</exception>
    public static LocManager Instance =>
        Find() ?? throw new InvalidOperationException("LocManager has not been added to the Scene. Please add it somewhere.");

    /// <summary>The scene's component, or null. Labels do without one: they keep the fonts that they were built with.</summary>
    internal static LocManager? Find()
    {
        if (instance == null) instance = LocManagerHelpers.FindComponentInHierarchyEvenIfInactive<LocManager>();
        return instance;
    }

    [ProgramLoad]
    static void Reset()
    {
        instance = null;
        allLanguageStrings = null;
        locLanguageCellIndexIds = [];
        rowIds = new();
        addedRows = [];
        languageChange = Task.CompletedTask;
        CurrentLanguage = LocLanguages.English;
        LocDisplayStyleFontInfo.FontResourceRef.Reset();
        LocDisplayStyleFontInfo.RichTextFontResourceRef.Reset();
        LocDisplayStyleFontInfo.MaterialResourceRef.Reset();
    }

    // The language in force.

    static Task languageChange = Task.CompletedTask;

    public static LocLanguages CurrentLanguage { get; internal set; }

    /// <summary>
    /// Shows every text in another language, once its fonts are there. Changes follow one another in the order in which they
    /// were asked for. The choice is kept only by <see cref="SaveLanguageSelection"/>.
    /// </summary>
    public static Task SetLanguage(LocLanguages _language) => languageChange = SetLanguage(_language, languageChange);

    /// <summary>The device's language where the game has it, else English.</summary>
    public static LocLanguages GetInstalledLanguage() =>
        LocLanguagesInfo.SystemLangToLocLang.GetValueOrDefault(Device.Language, LocLanguages.English);

    public static void SaveLanguageSelection()
    {
        SaveSystem.SetInt(SelectedLanguagePlayerPrefKey, (int)CurrentLanguage);
        SaveSystem.Save();
    }

    public static void RefreshAllLocalizedText()
    {
        foreach (var label in Scenes.FindAll<UILocLabelBase>())
            if (label.IsActiveAndEnabled) label.Refresh();
    }

    static async Task SetLanguage(LocLanguages _language, Task _earlier)
    {
        if (!_earlier.IsCompleted) await Task.WhenAny(_earlier);        // its failure is told to whoever asked for it
        var manager = Instance;
        if (manager.locManagerSettings.EnglishOnlyMode != EnglishOnlyMode.AllLanguages) _language = LocLanguages.English;
        await manager.ResolveNewLanguageAssetsResources(CurrentLanguage, _language);
        CurrentLanguage = _language;
        RefreshAllLocalizedText();
    }

    /// <summary>The player's choice, else the device's language.</summary>
    static Task ChooseLanguage()
    {
        var installed = GetInstalledLanguage();
        var stored = (LocLanguages)SaveSystem.GetInt(SelectedLanguagePlayerPrefKey, (int)installed);
        return SetLanguage(Enum.IsDefined(stored) ? stored : installed);
    }

    /// <summary>Which languages players get.</summary>
    public enum EnglishOnlyMode { EnglishOnly, EnglishOnlyDuringLiveRelease, AllLanguages }

    public sealed class LocManagerSettings
    {
        public EnglishOnlyMode EnglishOnlyMode = EnglishOnlyMode.AllLanguages;
    }
}

public static class LocManagerHelpers
{
    /// <summary>The first component of a class in all scenes, inactive ones included, then among the objects that outlast scenes.</summary>
    public static T? FindComponentInHierarchyEvenIfInactive<T>() where T : class => Scenes.Find<T>(includeInactive: true);

    public static IReadOnlyList<SceneObject> GetDontDestroyOnLoadObjects() => Scenes.Persistent.Roots;
}
