using Engine;

namespace Larkspur.LocalisationOverrides;

/// <summary>Where localisation keeps the player's choice.</summary>
public static class SaveSystem
{
    public static int GetInt(string _key, int _default) => Preferences.GetInt(_key, _default);

    public static void SetInt(string _key, int _value) => Preferences.SetInt(_key, _value);

    public static void Save() => Preferences.Save();
}
