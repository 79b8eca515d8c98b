using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// The device's preferences as a keyed store. Keys get no prefix, so <see cref="ClearKeys"/> deletes every preference of the game.
/// Booleans are stored as 1 and 0.
/// </summary>
public sealed class KeyedDevicePrefs : IKeyedData
{
    KeyedDevicePrefs() { }

    public static KeyedDevicePrefs Instance { get; } = new();

    public bool ContainsKey(string _key) => Preferences.Has(_key);

    public bool DeleteKey(string _key)
    {
        if (!Preferences.Has(_key)) return false;
        Preferences.Delete(_key);
        return true;
    }

    public void ClearKeys() => Preferences.DeleteAll();

    public int ReadKeyedInt(string _key, int _defaultValue = 0) => Preferences.GetInt(_key, _defaultValue);
    public float ReadKeyedFloat(string _key, float _defaultValue = 0) => Preferences.GetFloat(_key, _defaultValue);
    public string ReadKeyedString(string _key, string _defaultValue = "") => Preferences.GetText(_key, _defaultValue);
    public bool ReadKeyedBool(string _key, bool _defaultValue = false) => Preferences.GetInt(_key, _defaultValue ? 1 : 0) != 0;

    public bool WriteKey(string _key, int _value) { Preferences.SetInt(_key, _value); return true; }
    public bool WriteKey(string _key, float _value) { Preferences.SetFloat(_key, _value); return true; }
    public bool WriteKey(string _key, string _value) { Preferences.SetText(_key, _value); return true; }
    public bool WriteKey(string _key, bool _value) => WriteKey(_key, _value ? 1 : 0);
}

/// <summary>Stores small values by text key. Reading a missing key returns the default; writing replaces the old value.</summary>
public interface IKeyedData
{
    bool ContainsKey(string _key);

    /// <summary>True when there was something to remove.</summary>
    bool DeleteKey(string _key);
    void ClearKeys();
    int ReadKeyedInt(string _key, int _defaultValue = 0);
    float ReadKeyedFloat(string _key, float _defaultValue = 0);
    string ReadKeyedString(string _key, string _defaultValue = "");
    bool ReadKeyedBool(string _key, bool _defaultValue = false);
    bool WriteKey(string _key, int _value);
    bool WriteKey(string _key, float _value);
    bool WriteKey(string _key, string _value);
    bool WriteKey(string _key, bool _value);
}
