using Engine;
using Larkspur.Utilities;

namespace Larkspur.SaveData;

/// <summary>Holds any number of profiles, each under a name and in a file of its own.</summary>
[ScriptableSingleton("Larkspur/SaveData/MultiDataManager", DuplicateAsset = true)]
public sealed partial class MultiDataManager : ScriptableSingleton<MultiDataManager>
{
    public const string DEFAULT_PROFILE_NAME = "default";

    readonly Dictionary<string, DataProfile> loadedProfiles = [];
    DefaultProfilePool? defaultPool, overridePool;

    [Authored] string dataStorageSubDirectory = "SaveData/", dataStorageExtension = "data";
    [Authored] bool saveActiveOnDestroy = true, processProfileSaves = true;
    [Authored] DataProcessingBlock? processingBlock;
    [Authored] DefaultProfilePool.PoolEntry[]? defaultDataProfiles, debugOverrideDataProfiles;

    [NotAuthored] public string? DataStorageSubDirectory { get => dataStorageSubDirectory; set => dataStorageSubDirectory = value ?? ""; }
    [NotAuthored] public string? DataStorageExtension { get => dataStorageExtension; set => dataStorageExtension = value ?? ""; }

    /// <summary>Whether profiles that are still held at the end are saved.</summary>
    [NotAuthored] public bool SaveActiveOnDestroy { get => saveActiveOnDestroy; set => saveActiveOnDestroy = value; }

    /// <summary>False turns every save into a successful nothing.</summary>
    [NotAuthored] public bool ProcessProfileSaves { get => processProfileSaves; set => processProfileSaves = value; }
    [NotAuthored] public DataProcessingBlock? ProcessingBlock { get => processingBlock; set => processingBlock = value; }

    /// <summary>What new profiles start from, chosen by their exact class.</summary>
    [NotAuthored] public DefaultProfilePool.PoolEntry[]? DefaultDataProfiles
    {
        get => defaultPool?.GetAssociations() ?? defaultDataProfiles;
        set => defaultPool = new(value ?? []);
    }

    public bool HasLoadedProfile(string _name = DEFAULT_PROFILE_NAME) => loadedProfiles.ContainsKey(_name);

    public bool HasProfileData(string _name = DEFAULT_PROFILE_NAME) => HasLoadedProfile(_name) || File.Exists(PathOf(_name));

    public T? GetProfile<T>(string _name = DEFAULT_PROFILE_NAME) where T : DataProfile => (T?)GetProfile(typeof(T), _name);

    /// <summary>The profile of that name, read or created first; null when that fails.</summary>
    /// <exception cref="InvalidCastException">A profile of an unrelated class is held under the name.</exception>
    public DataProfile? GetProfile(Type _profileType, string _name = DEFAULT_PROFILE_NAME)
    {
        if (!loadedProfiles.TryGetValue(_name, out var held)) return EstablishProfileObject(_profileType, _name) ? loadedProfiles[_name] : null;
        if (_profileType.IsInstanceOfType(held)) return held;
        throw new InvalidCastException($"{this} is unable to load the profile '{held}' as the type '{_profileType.Name}'");
    }

    bool EstablishProfileObject(Type profileType, string name)
    {
        if (defaultDataProfiles != null) defaultPool ??= new(defaultDataProfiles);
        if (debugOverrideDataProfiles != null) overridePool ??= new(debugOverrideDataProfiles);
        DataProfile? profile;
        if (overridePool?.GetAssociation(profileType) is { } replacement)
        {
            if (!DataIOUtility.CloneProfileFromBase(replacement, profileType, out profile)) return false;
            profile!.ProcessPostDeserialisation();
        }
        else
        {
            try { profile = ProfileSource.ReadOrCreate(PathOf(name), profileType, processingBlock, defaultPool?.GetAssociation(profileType)); }
            catch (Exception failure) when (failure is not InvalidCastException)
            {
                EngineLog.Error($"{this} is unable to load a profile of type '{profileType.Name}' for '{name}'. ERROR: {failure}", this);
                return false;
            }
            if (profile is null) return false;
        }
        profile.Name = name;
        profile.IsManaged = true;
        profile.OnSaveProfile += ManageRemoteSaveCallback;
        loadedProfiles.Add(name, profile);
        return true;
    }

    string PathOf(string name) => DataIOUtility.GetStoragePath(name, dataStorageExtension, dataStorageSubDirectory);
}
