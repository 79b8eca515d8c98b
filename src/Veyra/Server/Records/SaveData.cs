namespace Veyra.Server;

/// <summary>The part of the player's record behind <see cref="SaveData"/>.</summary>
public sealed class GenericData : SafeSaveObject
{
    public override string ObjectId => SaveKeys.GenericData;
    public override UserDataStorageType StorageType => UserDataStorageType.LargeAndModerate;

    public Dictionary<string, int> IntSaveData { get; } = [];
    public Dictionary<string, bool> BoolSaveData { get; } = [];
    public Dictionary<string, string> StringSaveData { get; } = [];
}

/// <summary>Flags, counts and texts that go with the player to every device. They last once they have been saved.</summary>
public static class SaveData
{
    static GenericData Data => ServerService.User.GenericData;

    public static int GetInt(string _key, int _defaultValue = 0) => Data.IntSaveData.GetValueOrDefault(_key, _defaultValue);
    public static bool GetBool(string _key, bool _defaultValue = false) => Data.BoolSaveData.GetValueOrDefault(_key, _defaultValue);
    public static string GetString(string _key, string _defaultValue = "") => Data.StringSaveData.GetValueOrDefault(_key, _defaultValue);

    public static void SetInt(string _key, int _value) => Data.IntSaveData[_key] = _value;
    public static void SetBool(string _key, bool _value) => Data.BoolSaveData[_key] = _value;
    public static void SetString(string _key, string _value) => Data.StringSaveData[_key] = _value;

    public static bool HasBoolKey(string _key) => Data.BoolSaveData.ContainsKey(_key);

    public static Task SaveAsync(string _saveReason, CancellationToken _cancellationToken = default, bool _onlySaveIfChanged = true) =>
        ServerService.User.SaveGenericDataAsync(_saveReason, _cancellationToken, _onlySaveIfChanged);
}

/// <summary>Flags, counts and texts that stay on this device.</summary>
public static class LocalSaveData
{
    public static int GetInt(string _key, int _defaultValue = 0) => Preferences.GetInt(_key, _defaultValue);
    public static bool GetBool(string _key, bool _defaultValue = false) => GetInt(_key, _defaultValue ? 1 : 0) != 0;
    public static string GetString(string _key, string _defaultValue = "") => Preferences.GetText(_key, _defaultValue);

    public static void SetInt(string _key, int _value) => Preferences.SetInt(_key, _value);
    public static void SetBool(string _key, bool _value) => SetInt(_key, _value ? 1 : 0);
    public static void SetString(string _key, string _value) => Preferences.SetText(_key, _value);

    /// <summary>Whether there is a value of any kind.</summary>
    public static bool HasStringKey(string _key) => Preferences.Has(_key);

    /// <inheritdoc cref="Preferences.Save"/>
    public static bool Save() => Preferences.Save();
}
