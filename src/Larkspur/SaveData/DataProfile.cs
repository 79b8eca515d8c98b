using Engine;
using Larkspur.Utilities;

namespace Larkspur.SaveData;

/// <summary>
/// Data that is saved as one file: typed values under text keys, and whatever fields a derived class adds. A manager holds it
/// while it is in use and saves it when it asks to be saved.
/// </summary>
public partial class DataProfile : SettingsAsset, IKeyedData
{
    public enum KeyedDataType { Int = 0, Float = 1, String = 2, Bool = 3 }

    /// <summary>A value as it is written.</summary>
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

    /// <summary>Asks whoever holds the profile to save it; true when somebody did.</summary>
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
}
