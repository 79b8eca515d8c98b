using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

// The language in force.
public sealed partial class LocManager
{
    static Task languageChange = Task.CompletedTask;

    public static LocLanguages CurrentLanguage { get; private set; }

    /// <summary>
    /// Shows every text in another language, once its fonts are there. Changes follow one another in the order in which they
    /// were asked for. The choice is kept only by <see cref="SaveLanguageSelection"/>.
    /// </summary>
    public static Task SetLanguage(LocLanguages _language) => languageChange = SetLanguage(_language, languageChange);

    /// <summary>The device's language where the game has it, else English.</summary>
    public static LocLanguages GetInstalledLanguage() => LocLanguagesInfo.SystemLangToLocLang.GetValueOrDefault(Device.Language, LocLanguages.English);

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
}
