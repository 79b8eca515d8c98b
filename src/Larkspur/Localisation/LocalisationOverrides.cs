using Engine;

namespace Larkspur.LocalisationOverrides;

/// <summary>The tables that provide texts until start-up has loaded any.</summary>
public static class Configuration
{
    /// <summary>Content keys, by table number.</summary>
    public static readonly string[] LocStringsTablesFilePaths = ["Loc_Strings"];
}

/// <summary>Where localisation reports errors.</summary>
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
