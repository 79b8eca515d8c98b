using System.Globalization;
using Engine;
using Larkspur.Utilities;

namespace Larkspur.SaveData;

/// <summary>
/// Data that is saved in one file: typed values by text key, and any fields that a derived class adds. A manager holds the profile
/// while it is in use, and saves it on request.
/// </summary>
public class DataProfile : SettingsAsset, IKeyedData
{
    public enum KeyedDataType { Int = 0, Float = 1, String = 2, Bool = 3 }

    /// <summary>A value as it is stored.</summary>
    public struct KeyedData
    {
        public string key;
        public KeyedDataType type;
        public string data;
    }

    /// <summary>A value as it is used: an int, float, string or bool.</summary>
    public readonly record struct TypedData(KeyedDataType type, object data);

    public delegate bool OnSaveProfileDel(DataProfile _profile);

    [Authored] KeyedData[]? keyedData = [];
    Dictionary<string, TypedData>? keyedDataLookup;

    public event OnSaveProfileDel? OnSaveProfile;

    /// <summary>True while a manager holds the profile.</summary>
    [NotAuthored] public bool IsManaged { get; internal set; }

    Dictionary<string, TypedData> Values
    {
        get
        {
            if (keyedDataLookup is null) RegenerateKeyedDataLookup();
            return keyedDataLookup!;
        }
    }

    public virtual bool ContainsKey(string _key) => Values.ContainsKey(_key);
    public virtual bool DeleteKey(string _key) => Values.Remove(_key);
    public virtual void ClearKeys() => Values.Clear();

    public virtual int ReadKeyedInt(string _key, int _defaultValue = 0) => Read(_key, _defaultValue);
    public virtual float ReadKeyedFloat(string _key, float _defaultValue = 0) => Read(_key, _defaultValue);
    public virtual string ReadKeyedString(string _key, string _defaultValue = "") => Read(_key, _defaultValue);
    public virtual bool ReadKeyedBool(string _key, bool _defaultValue = false) => Read(_key, _defaultValue);

    public virtual bool WriteKey(string _key, int _value) => Write(_key, KeyedDataType.Int, _value);
    public virtual bool WriteKey(string _key, float _value) => Write(_key, KeyedDataType.Float, _value);
    public virtual bool WriteKey(string _key, string _value) => Write(_key, KeyedDataType.String, _value ?? "");
    public virtual bool WriteKey(string _key, bool _value) => Write(_key, KeyedDataType.Bool, _value);

    /// <summary>Asks the profile's manager to save it; true if it was saved.</summary>
    public bool SaveProfile()
    {
        bool saved = false;
        foreach (var subscriber in OnSaveProfile?.GetInvocationList() ?? []) saved |= ((OnSaveProfileDel)subscriber)(this);
        return saved;
    }

    /// <summary>Runs just before the profile is written.</summary>
    public virtual void ProcessPreSerialisation() => SerialiseKeyedData();

    /// <summary>Runs after the profile was read or created.</summary>
    public virtual void ProcessPostDeserialisation() => RegenerateKeyedDataLookup();

    T Read<T>(string key, T otherwise) => Values.TryGetValue(key, out var value) && value.data is T fitting ? fitting : otherwise;

    bool Write(string key, KeyedDataType type, object value)
    {
        Values[key] = new(type, value);
        return true;
    }

    // Converting keyed values to text and back, independently of the device's language.

    void SerialiseKeyedData() =>
        keyedData = [.. Values.Select(value => new KeyedData { key = value.Key, type = value.Value.type, data = Text(value.Value.data) })];

    static string Text(object value) => value switch
    {
        float real => real.ToString("G7", CultureInfo.InvariantCulture),
        IFormattable number => number.ToString(null, CultureInfo.InvariantCulture),
        _ => value.ToString() ?? "",
    };

    /// <summary>Logs and skips records that can't be read. If a key occurs twice, the first record counts.</summary>
    protected void RegenerateKeyedDataLookup()
    {
        keyedDataLookup = [];
        foreach (var record in keyedData ?? [])
        {
            if (record.key is null) EngineLog.Error($"{this} contains keyed data with a null key value. Skipping", this);
            else if (keyedDataLookup.TryGetValue(record.key, out var kept))
                EngineLog.Error($"{this} contains a duplicate key value '{record.key}'. "
                    + $"The following value '{record.data}' will be dropped in favour of {kept}", this);
            else if (Parse(record) is { } value) keyedDataLookup.Add(record.key, new(record.type, value));
        }
    }

    object? Parse(KeyedData record)
    {
        switch (record.type)
        {
            case KeyedDataType.Int:
                if (int.TryParse(record.data, NumberStyles.Integer, CultureInfo.InvariantCulture, out int whole)) return whole;
                break;
            case KeyedDataType.Float:
                if (float.TryParse(record.data, NumberStyles.Float, CultureInfo.InvariantCulture, out float real)) return real;
                break;
            case KeyedDataType.String: return record.data ?? "";
            case KeyedDataType.Bool:
                if (bool.TryParse(record.data, out bool truth)) return truth;
                break;
            default:
                EngineLog.Error($"{this} contains the keyed data '{record.key}' with an unknown data type {record.type}. Skipping", this);
                return null;
        }
        string kind = record.type switch { KeyedDataType.Int => "an integer", KeyedDataType.Float => "a float", _ => "a bool" };
        EngineLog.Error($"{this} failed to parse the data '{record.data}' stored under the key '{record.key}' to {kind}. Skipping", this);
        return null;
    }
}

/// <summary>Refers to a profile class by name. Finds only the game's own classes.</summary>
public sealed class DataProfileType
{
    static readonly string[] versionMarkers = [", Version=", ", Culture=", ", PublicKeyToken="];

    [Authored] string typeName = "";
    Type? type;

    /// <summary>Null if no profile class has this name.</summary>
    [NotAuthored] public Type? Type
    {
        get => type ??= TypeCatalogue.Types.FirstOrDefault(candidate =>
            typeof(DataProfile).IsAssignableFrom(candidate) && MinifyTypeAssemblyName(candidate) == typeName);
        set
        {
            if (value != null && !typeof(DataProfile).IsAssignableFrom(value))
                throw new ArgumentException($"{value.Name} can't be assigned, doesn't inherit from DataProfile");
            type = value;
            typeName = MinifyTypeAssemblyName(value);
        }
    }

    /// <summary>The class's full name and its assembly's, without versions.</summary>
    public static string MinifyTypeAssemblyName(Type? _type)
    {
        string name = _type?.AssemblyQualifiedName ?? "";
        var starts = versionMarkers.Select(marker => name.IndexOf(marker, StringComparison.Ordinal));
        int end = starts.Where(at => at >= 0).DefaultIfEmpty(name.Length).Min();
        return name[..end];
    }

    public static implicit operator Type?(DataProfileType _type) => _type.Type;
    public static implicit operator DataProfileType(Type? _type) => new() { Type = _type };
}

/// <summary>Provides a manager's profile when it doesn't hold one yet.</summary>
static class ProfileSource
{
    /// <summary>
    /// The stored profile, or else a copy of the default one, or else an empty one. Logs an error and returns null if the default
    /// doesn't fit.
    /// </summary>
    /// <exception cref="InvalidCastException">The class isn't one of the game's profile classes.</exception>
    public static DataProfile? ReadOrCreate(string path, Type profileType, DataProcessingBlock? processing, DataProfile? defaults)
    {
        try
        {
            if (DataIOUtility.LoadProfile(path, profileType, processing) is { } stored) return stored;
        }
        catch (FileNotFoundException) { }
        catch (DirectoryNotFoundException) { }      // nothing was saved yet

        DataProfile? profile;
        if (defaults != null)
        {
            if (!DataIOUtility.CloneProfileFromBase(defaults, profileType, out profile)) return null;
        }
        else
            profile = DataIOUtility.CreateProfile(profileType)
                ?? throw new InvalidCastException($"{profileType.Name} is no profile class of this program");
        profile!.ProcessPostDeserialisation();
        return profile;
    }
}

/// <summary>One authored profile for each exact profile class.</summary>
public sealed class DefaultProfilePool
{
    public sealed class PoolEntry
    {
        public DataProfileType type = new();
        public DataProfile profile = null!;
    }

    readonly Dictionary<Type, DataProfile> contents = [];

    public DefaultProfilePool() { }

    public DefaultProfilePool(IEnumerable<PoolEntry> _entries) => AddProfiles(_entries);

    /// <summary>A later entry replaces an earlier one of the same class.</summary>
    public void AddProfiles(IEnumerable<PoolEntry> _entries)
    {
        foreach (var entry in _entries) contents[entry.type.Type!] = entry.profile;
    }

    public void AddProfile(DataProfile _profile) => contents[_profile.GetType()] = _profile;

    public void Clear() => contents.Clear();

    public PoolEntry[] GetAssociations() => [.. contents.Select(entry => new PoolEntry { type = entry.Key, profile = entry.Value })];

    public DataProfile? GetAssociation(Type _profileType) => contents.GetValueOrDefault(_profileType);

    public T? GetAssociation<T>() where T : DataProfile => GetAssociation(typeof(T)) as T;
}
