using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.DailyGoals;
using Veyra.Events;
using static Veyra.Server.UserDataStorageType;

namespace Veyra.Server;

// Saving. Each method takes a reason for the server's logs, and skips unchanged data unless told otherwise.
public sealed partial class User
{
    const string VersionMember = nameof(SafeSaveObject.ObjVer);

    /// <summary>Saves the core data, the secondary data and the goals.</summary>
    public async Task SaveCoreDataAsync(string saveReason, CancellationToken cancellationToken = default, bool onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        Service.TryGet<GoalService>()?.SetGoalsDirty(false);        // first: progress during the save needs another one
        SecondaryData.completedFTUE = [.. SecondaryData.completedFTUE.Distinct().Order()];
        string[] keys = ToSave([SaveKeys.CoreData, SaveKeys.SecondaryData, SaveKeys.Goals], onlySaveIfChanged);
        bool hasCoreData = keys.Contains(SaveKeys.CoreData);
        if (hasCoreData) await RaiseVersions([SaveKeys.CoreData], cancellationToken);
        await Store.SaveAllAsync(Snapshots(keys), SmallAndFast, saveReason, cancellationToken);
        if (hasCoreData) await SaveObjectVersionsToServer(cancellationToken);
        EventManager.Fire(this, new UserDataUpdatedEvent());
    }

    public async Task SaveSecondaryDataAsync(string saveReason, CancellationToken cancellationToken = default,
        bool onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        SecondaryData.completedFTUE = [.. SecondaryData.completedFTUE.Distinct()];
        if (ToSave([SaveKeys.SecondaryData], onlySaveIfChanged) is not [_] keys) return;
        await Store.SaveAllAsync(Snapshots(keys), SmallAndFast, saveReason, cancellationToken);
        EventManager.Fire(this, new UserDataUpdatedEvent());
    }

    /// <param name="saveKey">The key of the core data, the secondary data or the goals.</param>
    public async Task SaveSpecificObjectData(string saveKey, string saveReason, CancellationToken cancellationToken = default,
        bool onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        if (saveKey is not (SaveKeys.CoreData or SaveKeys.SecondaryData or SaveKeys.Goals)) throw InvalidKey(saveKey);
        if (ToSave([saveKey], onlySaveIfChanged) is []) return;
        await RaiseVersions([saveKey], cancellationToken);
        await Store.SaveAsync(saveKey, Snapshot(saveKey), SmallAndFast, saveReason, cancellationToken);
        await SaveObjectVersionsToServer(cancellationToken);
    }

    public Task SaveCustomisationAsync(string saveReason, CancellationToken cancellationToken = default,
        bool onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.Customisation], onlySaveIfChanged, VersionMember), saveReason, cancellationToken);

    public Task SaveGenericDataAsync(string saveReason, CancellationToken cancellationToken = default, bool onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.GenericData], onlySaveIfChanged, VersionMember), saveReason, cancellationToken);

    public Task SaveNarrativeDataAsync(string saveReason, CancellationToken cancellationToken = default,
        bool onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.Narrative], onlySaveIfChanged, VersionMember), saveReason, cancellationToken);

    /// <summary>Saves the generic data, the customisation, the narrative and the monetisation.</summary>
    public Task SaveAllUserFilesAsync(string saveReason, CancellationToken cancellationToken = default, bool onlySaveIfChanged = true)
    {
        string[] keys = [SaveKeys.GenericData, SaveKeys.Customisation, SaveKeys.Narrative, SaveKeys.Monetisation];
        return SaveFiles(ToSave(keys, onlySaveIfChanged), saveReason, cancellationToken);
    }

    public Task SaveNarrativeAndCustomisationFilesAsync(string saveReason, CancellationToken cancellationToken = default,
        bool onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.Customisation, SaveKeys.Narrative], onlySaveIfChanged), saveReason, cancellationToken);

    /// <param name="saveKeys">Any keys of the generic data, the customisation, the narrative and the started tasks.</param>
    public async Task SaveSpecificTitleDataKeys(IEnumerable<string> saveKeys, string saveReason,
        CancellationToken cancellationToken = default, bool onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        HashSet<string> asked = [];
        foreach (string key in saveKeys)
        {
            bool isKnown = key is SaveKeys.GenericData or SaveKeys.Customisation or SaveKeys.Narrative or SaveKeys.StartedNarrativeTasks;
            if (!isKnown || !asked.Add(key)) throw InvalidKey(key);
        }
        string[] keys = ToSave(asked, onlySaveIfChanged);
        if (keys.Any(key => Part(key) is SafeSaveObject)) await SaveWithVersions(keys, saveReason, cancellationToken);
        else await Store.SaveAllAsync(Snapshots(keys), LargeAndModerate, saveReason, cancellationToken);
    }

    /// <summary>A failure is only logged.</summary>
    public Task SaveMonetisationDataAsync(string saveReason, CancellationToken cancellationToken = default,
        bool onlySaveIfChanged = true) =>
        TrySaveFile(SaveKeys.Monetisation, saveReason, onlySaveIfChanged, cancellationToken);

    /// <inheritdoc cref="SaveMonetisationDataAsync"/>
    public Task SaveNotificationDataAsync(string saveReason, CancellationToken cancellationToken = default,
        bool onlySaveIfChanged = true) =>
        Notifications == mailboxStandIn
            ? Task.CompletedTask
            : TrySaveFile(SaveKeys.Notifications, saveReason, onlySaveIfChanged, cancellationToken);

    public async Task SaveDevData()
    {
        if (!CurrentBundleVersion.IsDebugBuild && !IsDevUser) throw new InvalidOperationException("Saving dev data not allowed");
        await Store.SaveAsync(SaveKeys.Dev, Snapshot(SaveKeys.Dev), SmallAndFast, "Dev Data Update");
    }

    Task SaveFiles(string[] keys, string reason, CancellationToken cancel) =>
        BackendFileSavingDisabled || keys is [] ? Task.CompletedTask : SaveWithVersions(keys, reason, cancel);

    async Task SaveWithVersions(string[] keys, string reason, CancellationToken cancel)
    {
        using var turn = await markLock.Lock(reason);
        await RaiseVersions(keys, cancel);
        var batch = Snapshots(keys);
        AppendObjectVersionsForBatchSave(batch);
        await Store.SaveAllAsync(batch, LargeAndModerate, reason, cancel);
    }

    async Task TrySaveFile(string key, string reason, bool onlyIfChanged, CancellationToken cancel)
    {
        if (BackendFileSavingDisabled || ToSave([key], onlyIfChanged, VersionMember) is []) return;
        try { await Store.SaveAsync(key, Snapshot(key), LargeAndModerate, reason, cancel); }
        catch (Exception error) { Log.Warning(nameof(User), $"Failed to save {key} ({reason}): {error.Message}"); }
    }

    /// <summary>The keys that need saving.</summary>
    string[] ToSave(IEnumerable<string> keys, bool onlyIfChanged, string? ignoredMember = null) =>
        [.. keys.Where(key => !onlyIfChanged || Store.CheckDataCache(StorageOf(key), key, Snapshot(key), ignoredMember))];

    Dictionary<string, JToken> Snapshots(string[] keys) => keys.ToDictionary(key => key, Snapshot);

    JToken Snapshot(string key)
    {
        object part = Part(key);
        (part as SafeSaveObject)?.PriorToSave();
        return JObject.FromObject(part, plainReader);
    }

    /// <summary>The part that the record holds under a key at this moment.</summary>
    object Part(string key) => key switch
    {
        SaveKeys.CoreData => CoreData,
        SaveKeys.SecondaryData => SecondaryData,
        SaveKeys.Goals => Goals,
        SaveKeys.Dev => DevData,
        SaveKeys.Customisation => Customisation,
        SaveKeys.Narrative => Narrative,
        SaveKeys.GenericData => GenericData,
        SaveKeys.Monetisation => Monetisation,
        SaveKeys.Notifications => Notifications,
        SaveKeys.StartedNarrativeTasks => StartedNarrativeTasks,
        SaveKeys.Versions => SavedObjectVersions,
        _ => throw InvalidKey(key),
    };

    static UserDataStorageType StorageOf(string key) =>
        key is SaveKeys.CoreData or SaveKeys.SecondaryData or SaveKeys.Goals or SaveKeys.Dev ? SmallAndFast : LargeAndModerate;

    static InvalidOperationException InvalidKey(string? key) => new("Invalid object key specified: " + key);
}
