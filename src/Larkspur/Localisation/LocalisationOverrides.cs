using Engine;

namespace Larkspur.LocalisationOverrides;

/// <summary>Where the tables lie that texts come from before start-up has loaded any.</summary>
public static class Configuration
{
    /// <summary>Content keys; the table with number k lies at index k.</summary>
    public static readonly string[] LocStringsTablesFilePaths = ["Loc_Strings"];
}

/// <summary>Where localisation reports faults.</summary>
public static class Debug
{
    public static void LogError(string _message, object? _context = null) => EngineLog.Error(_message, _context);
}

/// <summary>Where localisation keeps the player's choice.</summary>
public static class SaveSystem
{
    public static int GetInt(string _key, int _default) => Preferences.GetInt(_key, _default);

    public static void SetInt(string _key, int _value) => Preferences.SetInt(_key, _value);

    public static void Save() => Preferences.Save();
}
