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

/// <summary>Flags, counts and texts that follow the player to every device. They are kept only once saved.</summary>
public static class SaveData
{
    static GenericData Data => ServerService.User.GenericData;

    public static int GetInt(string key, int defaultValue = 0) => Data.IntSaveData.GetValueOrDefault(key, defaultValue);
    public static bool GetBool(string key, bool defaultValue = false) => Data.BoolSaveData.GetValueOrDefault(key, defaultValue);
    public static string GetString(string key, string defaultValue = "") => Data.StringSaveData.GetValueOrDefault(key, defaultValue);

    public static void SetInt(string key, int value) => Data.IntSaveData[key] = value;
    public static void SetBool(string key, bool value) => Data.BoolSaveData[key] = value;
    public static void SetString(string key, string value) => Data.StringSaveData[key] = value;

    public static bool HasBoolKey(string key) => Data.BoolSaveData.ContainsKey(key);

    public static Task SaveAsync(string saveReason, CancellationToken cancellationToken = default, bool onlySaveIfChanged = true) =>
        ServerService.User.SaveGenericDataAsync(saveReason, cancellationToken, onlySaveIfChanged);
}

/// <summary>Flags, counts and texts that stay on this device.</summary>
public static class LocalSaveData
{
    public static int GetInt(string key, int defaultValue = 0) => Preferences.GetInt(key, defaultValue);
    public static bool GetBool(string key, bool defaultValue = false) => GetInt(key, defaultValue ? 1 : 0) != 0;
    public static string GetString(string key, string defaultValue = "") => Preferences.GetText(key, defaultValue);

    public static void SetInt(string key, int value) => Preferences.SetInt(key, value);
    public static void SetBool(string key, bool value) => SetInt(key, value ? 1 : 0);
    public static void SetString(string key, string value) => Preferences.SetText(key, value);

    /// <summary>Whether there is a value of any kind.</summary>
    public static bool HasStringKey(string key) => Preferences.Has(key);

    /// <inheritdoc cref="Preferences.Save"/>
    public static bool Save() => Preferences.Save();
}
