using Engine;
using Larkspur.Utilities;

namespace Larkspur.SaveData;

/// <summary>Holds any number of profiles, each with its own name and file.</summary>
[ScriptableSingleton("Larkspur/SaveData/MultiDataManager", DuplicateAsset = true)]
public sealed class MultiDataManager : ScriptableSingleton<MultiDataManager>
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

    /// <summary>Whether to save profiles that are still held at the end.</summary>
    [NotAuthored] public bool SaveActiveOnDestroy { get => saveActiveOnDestroy; set => saveActiveOnDestroy = value; }

    /// <summary>If false, saving does nothing but reports success.</summary>
    [NotAuthored] public bool ProcessProfileSaves { get => processProfileSaves; set => processProfileSaves = value; }
    [NotAuthored] public DataProcessingBlock? ProcessingBlock { get => processingBlock; set => processingBlock = value; }

    /// <summary>The defaults for new profiles, chosen by exact class.</summary>
    [NotAuthored] public DefaultProfilePool.PoolEntry[]? DefaultDataProfiles
    {
        get => defaultPool?.GetAssociations() ?? defaultDataProfiles;
        set => defaultPool = new(value ?? []);
    }

    public bool HasLoadedProfile(string _name = DEFAULT_PROFILE_NAME) => loadedProfiles.ContainsKey(_name);

    public bool HasProfileData(string _name = DEFAULT_PROFILE_NAME) => HasLoadedProfile(_name) || File.Exists(PathOf(_name));

    public T? GetProfile<T>(string _name = DEFAULT_PROFILE_NAME) where T : DataProfile => (T?)GetProfile(typeof(T), _name);

    /// <summary>The profile with this name, read or created if it isn't held yet; null if that fails.</summary>
    /// <exception cref="InvalidCastException">A profile of an unrelated class is held under the name.</exception>
    public DataProfile? GetProfile(Type _profileType, string _name = DEFAULT_PROFILE_NAME)
    {
        if (!loadedProfiles.TryGetValue(_name, out var held))
            return EstablishProfileObject(_profileType, _name) ? loadedProfiles[_name] : null;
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
            try
            {
                profile = ProfileSource.ReadOrCreate(PathOf(name), profileType, processingBlock, defaultPool?.GetAssociation(profileType));
            }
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

    // Saving, closing and deleting.

    public bool SaveProfile(string _name = DEFAULT_PROFILE_NAME)
    {
        if (!loadedProfiles.TryGetValue(_name, out var profile))
        {
            EngineLog.Error($"{this} is unable to save the profile '{_name}' as there is no active profile with this name", this);
            return false;
        }
        if (!processProfileSaves) return true;
        try { DataIOUtility.SaveProfile(PathOf(_name), profile, processingBlock); }
        catch (Exception failure)
        {
            EngineLog.Error($"{this} is unable to save the profile '{_name}' as an error occurred. ERROR: {failure}", this);
            return false;
        }
        return true;
    }

    /// <summary>Tries to save every held profile; true if all were saved.</summary>
    public bool SaveAllProfiles()
    {
        bool all = true;
        foreach (string name in loadedProfiles.Keys.ToArray()) all &= SaveProfile(name);
        return all;
    }

    public bool CloseProfile(string _name = DEFAULT_PROFILE_NAME) => CloseProfile(true, _name);

    public bool CloseProfile(bool _saveBeforeClose, string _name = DEFAULT_PROFILE_NAME)
    {
        if (!loadedProfiles.TryGetValue(_name, out var profile))
        {
            EngineLog.Error($"{this} is unable to close the profile '{_name}' as there is no active profile with this name", this);
            return false;
        }
        if (_saveBeforeClose && !SaveProfile(_name))
        {
            EngineLog.Error($"{this} was unable to save the profile '{_name}' while closing it. Profile was not closed", this);
            return false;
        }
        loadedProfiles.Remove(_name);
        Release(profile);
        return true;
    }

    /// <summary>Closes as many profiles as possible; true if none are still held.</summary>
    public bool CloseAllProfiles(bool _saveBeforeClose = true)
    {
        foreach (string name in loadedProfiles.Keys.ToArray()) CloseProfile(_saveBeforeClose, name);
        return loadedProfiles.Count == 0;
    }

    /// <summary>Deletes all profile files in the folder, including those of profiles that aren't held.</summary>
    public bool DeleteProfileData()
    {
        string folder = DataIOUtility.GetStorageFolder(dataStorageSubDirectory);
        if (!Directory.Exists(folder)) return false;
        var files = Directory.GetFiles(folder, $"*.{dataStorageExtension}");
        bool all = files.Length > 0;
        foreach (string file in files)
        {
            try { File.Delete(file); }
            catch (Exception failure)
            {
                EngineLog.Error($"Unable to delete the identified profile file '{file}'. ERROR: {failure}", this);
                all = false;
            }
        }
        return all;
    }

    protected override void OnUnloaded()
    {
        if (HasInstance && ReferenceEquals(Instance, this))
        {
            if (saveActiveOnDestroy) CloseAllProfiles();
            else
                foreach (var profile in loadedProfiles.Values) Release(profile);
        }
        base.OnUnloaded();
    }

    void Release(DataProfile profile)
    {
        profile.OnSaveProfile -= ManageRemoteSaveCallback;
        profile.IsManaged = false;
    }

    bool ManageRemoteSaveCallback(DataProfile profile)
    {
        foreach (var (name, held) in loadedProfiles)
            if (ReferenceEquals(held, profile)) return SaveProfile(name);
        throw new Exception($"{this} was unable to handle the remote saving of '{profile}' as it was not included in the loaded profiles. "
            + "This should not happen");
    }
}
