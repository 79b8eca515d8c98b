using Engine;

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
        languageChange = Task.CompletedTask;
        CurrentLanguage = LocLanguages.English;
        LocDisplayStyleFontInfo.FontResourceRef.Reset();
        LocDisplayStyleFontInfo.RichTextFontResourceRef.Reset();
        LocDisplayStyleFontInfo.MaterialResourceRef.Reset();
    }
}
