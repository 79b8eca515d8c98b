using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

/// <summary>
/// Holds the game's texts and the current language. Nearly all of it is static; the component in the first scene has the authored
/// part: which languages are offered, and the fonts of each.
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

    /// <summary>The scene's component, or null. Without one, labels keep the fonts that they were built with.</summary>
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

    // The current language.

    static Task languageChange = Task.CompletedTask;

    public static LocLanguages CurrentLanguage { get; internal set; }

    /// <summary>
    /// Switches every text to another language, once its fonts are loaded. Changes take effect in the order in which they were
    /// requested. Only <see cref="SaveLanguageSelection"/> saves the choice.
    /// </summary>
    public static Task SetLanguage(LocLanguages _language) => languageChange = SetLanguage(_language, languageChange);

    /// <summary>The device's language if the game has it, or else English.</summary>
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
        if (!_earlier.IsCompleted) await Task.WhenAny(_earlier);        // whoever requested it gets its failure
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
    /// <summary>
    /// The first component of a class in any scene, including inactive ones, or else among the objects that persist across scenes.
    /// </summary>
    public static T? FindComponentInHierarchyEvenIfInactive<T>() where T : class => Scenes.Find<T>(includeInactive: true);

    public static IReadOnlyList<SceneObject> GetDontDestroyOnLoadObjects() => Scenes.Persistent.Roots;
}
