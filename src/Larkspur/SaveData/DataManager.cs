using Engine;
using Larkspur.Utilities;

namespace Larkspur.SaveData;

/// <summary>Holds at most one profile at a time, and stores it in one file.</summary>
[ScriptableSingleton("Larkspur/SaveData/DataManager", DuplicateAsset = true)]
public sealed class DataManager : ScriptableSingleton<DataManager>
{
    [Authored] string dataStorageSubDirectory = "SaveData/", dataFileName = "default", dataStorageExtension = "data";
    [Authored] bool saveActiveOnDestroy = true, processProfileSaves = true;
    [Authored] DataProcessingBlock? processingBlock;
    [Authored] DataProfile? defaultDataProfile, debugOverrideDataProfile;
    DataProfile? loadedProfile;

    [NotAuthored] public string? DataStorageSubDirectory { get => dataStorageSubDirectory; set => dataStorageSubDirectory = value ?? ""; }
    [NotAuthored] public string? DataFileName { get => dataFileName; set => dataFileName = value ?? ""; }
    [NotAuthored] public string? DataStorageExtension { get => dataStorageExtension; set => dataStorageExtension = value ?? ""; }

    /// <summary>Whether to save a profile that is still held at the end.</summary>
    [NotAuthored] public bool SaveActiveOnDestroy { get => saveActiveOnDestroy; set => saveActiveOnDestroy = value; }

    /// <summary>If false, saving does nothing but reports success.</summary>
    [NotAuthored] public bool ProcessProfileSaves { get => processProfileSaves; set => processProfileSaves = value; }
    [NotAuthored] public DataProcessingBlock? ProcessingBlock { get => processingBlock; set => processingBlock = value; }
    [NotAuthored] public DataProfile? DefaultDataProfile { get => defaultDataProfile; set => defaultDataProfile = value; }

    string StoragePath => DataIOUtility.GetStoragePath(dataFileName, dataStorageExtension, dataStorageSubDirectory);

    public bool HasLoadedProfile() => loadedProfile != null;

    public bool HasProfileData() => HasLoadedProfile() || File.Exists(StoragePath);

    public T? GetProfile<T>() where T : DataProfile => (T?)GetProfile(typeof(T));

    /// <summary>The held profile, read or created if there is none; null if that fails.</summary>
    /// <exception cref="InvalidCastException">A profile of an unrelated class is held.</exception>
    public DataProfile? GetProfile(Type _profileType)
    {
        if (loadedProfile == null) return EstablishProfileObject(_profileType) ? loadedProfile : null;
        if (_profileType.IsInstanceOfType(loadedProfile)) return loadedProfile;
        throw new InvalidCastException($"{this} is unable to load the profile '{loadedProfile}' as the type '{_profileType.Name}'");
    }

    public bool SaveProfile()
    {
        if (loadedProfile == null)
        {
            EngineLog.Error($"{this} is unable to save the active profile as there is no active profile", this);
            return false;
        }
        if (!processProfileSaves) return true;
        try { DataIOUtility.SaveProfile(StoragePath, loadedProfile, processingBlock); }
        catch (Exception failure)
        {
            EngineLog.Error($"{this} is unable to save the profile '{loadedProfile}' as an error occurred. ERROR: {failure}", this);
            return false;
        }
        return true;
    }

    /// <summary>Releases the profile, which remains usable as an ordinary object. If saving fails, it stays held.</summary>
    public bool CloseProfile(bool _saveBeforeClose = true)
    {
        if (loadedProfile == null) return false;
        if (_saveBeforeClose && !SaveProfile())
        {
            EngineLog.Error($"{this} was unable to save the profile '{loadedProfile}' while closing it. Profile was not closed", this);
            return false;
        }
        Release();
        loadedProfile = null;
        return true;
    }

    /// <summary>Deletes the file, but not a profile that is held.</summary>
    public bool DeleteProfileData()
    {
        string path = StoragePath;
        try { File.Delete(path); }
        catch (DirectoryNotFoundException) { return false; }
        catch (Exception failure)
        {
            EngineLog.Error($"Unable to clear the file at '{path}'. ERROR: {failure}", this);
            return false;
        }
        return true;
    }

    protected override void OnUnloaded()
    {
        if (HasInstance && ReferenceEquals(Instance, this) && loadedProfile != null)
        {
            if (saveActiveOnDestroy) CloseProfile();
            else Release();
        }
        base.OnUnloaded();
    }

    bool EstablishProfileObject(Type profileType)
    {
        DataProfile? profile;
        if (debugOverrideDataProfile != null)
        {
            if (!DataIOUtility.CloneProfileFromBase(debugOverrideDataProfile, profileType, out profile)) return false;
            profile!.ProcessPostDeserialisation();
        }
        else
        {
            try { profile = ProfileSource.ReadOrCreate(StoragePath, profileType, processingBlock, defaultDataProfile); }
            catch (Exception failure) when (failure is not InvalidCastException)
            {
                EngineLog.Error($"{this} is unable to load a profile of type '{profileType.Name}'. ERROR: {failure}", this);
                return false;
            }
            if (profile is null) return false;
        }
        profile.Name = dataFileName;
        profile.IsManaged = true;
        profile.OnSaveProfile += ManageRemoteSaveCallback;
        loadedProfile = profile;
        return true;
    }

    void Release()
    {
        loadedProfile!.OnSaveProfile -= ManageRemoteSaveCallback;
        loadedProfile.IsManaged = false;
    }

    bool ManageRemoteSaveCallback(DataProfile profile) => ReferenceEquals(profile, loadedProfile)
        ? SaveProfile()
        : throw new Exception(
            $"{this} was unable to handle the remote saving of '{profile}' as it is not the loaded profile. This should not happen");
}
