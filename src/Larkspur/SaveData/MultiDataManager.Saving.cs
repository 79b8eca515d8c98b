using Engine;

namespace Larkspur.SaveData;

// Saving, closing and deleting.
public sealed partial class MultiDataManager
{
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

    /// <summary>Tries every held profile; true when all were saved.</summary>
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

    /// <summary>Closes what can be closed; true when nothing remains held.</summary>
    public bool CloseAllProfiles(bool _saveBeforeClose = true)
    {
        foreach (string name in loadedProfiles.Keys.ToArray()) CloseProfile(_saveBeforeClose, name);
        return loadedProfiles.Count == 0;
    }

    /// <summary>Deletes every profile file of the folder, also of profiles that aren't held.</summary>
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
        throw new Exception($"{this} was unable to handle the remote saving of '{profile}' as it was not included in the loaded profiles. This should not happen");
    }
}
