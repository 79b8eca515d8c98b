using Newtonsoft.Json;

namespace Veyra.Server;

/// <summary>A part of the player's record that counts its saves, so that an older copy is never stored over a newer one.</summary>
public abstract class SafeSaveObject
{
    [JsonProperty] public long ObjVer { get; set; }

    /// <summary>Its name in <see cref="SavedObjectVersions"/>.</summary>
    [JsonIgnore] public abstract string ObjectId { get; }

    [JsonIgnore] public abstract UserDataStorageType StorageType { get; }

    /// <summary>If false, it is compared with the stored copy before every save.</summary>
    [JsonIgnore] public virtual bool CanSafelySave => true;

    /// <summary>Runs just before it is turned into JSON.</summary>
    public virtual void PriorToSave() { }
}

/// <summary>The version with which each object was last saved, by any device.</summary>
public sealed class SavedObjectVersions
{
    public Dictionary<string, long> ObjectVersions { get; } = [];

    public long GetObjectVersion(string objectName) => ObjectVersions.GetValueOrDefault(objectName);

    public void SetObjectVersion(string objectName, long version) => ObjectVersions[objectName] = version;
}

/// <summary>The keys under which the parts of the player's record are stored.</summary>
public static class SaveKeys
{
    public const string CoreData = "CoreData", SecondaryData = "SecondaryData", Goals = "Goals", Dev = "Dev";
    public const string Customisation = "Customisation", Narrative = "Narrative", GenericData = "GenericData.json";
    public const string Monetisation = "Monetisation", Notifications = "Notifications.json", GiftedLives = "GiftedLives.json";
    public const string StartedNarrativeTasks = "startedNarrativeTasks", Versions = "SaveDataVersions";
}
