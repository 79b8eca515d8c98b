using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.DailyGoals;
using Veyra.Events;
using static Veyra.Server.UserDataStorageType;

namespace Veyra.Server;

// The savers. Each takes a reason for the server's logs, and leaves out what hasn't changed unless told otherwise.
public sealed partial class User
{
    const string VersionMember = nameof(SafeSaveObject.ObjVer);

    /// <summary>Saves the core data, the secondary data and the goals.</summary>
    public async Task SaveCoreDataAsync(string _saveReason, CancellationToken _cancellationToken = default, bool _onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        Service.TryGet<GoalService>()?.SetGoalsDirty(false);        // first: what comes nearer during the save needs another
        SecondaryData.completedFTUE = [.. SecondaryData.completedFTUE.Distinct().Order()];
        string[] keys = ToSave([SaveKeys.CoreData, SaveKeys.SecondaryData, SaveKeys.Goals], _onlySaveIfChanged);
        bool hasCoreData = keys.Contains(SaveKeys.CoreData);
        if (hasCoreData) await RaiseVersions([SaveKeys.CoreData], _cancellationToken);
        await Store.SaveAllAsync(Snapshots(keys), SmallAndFast, _saveReason, _cancellationToken);
        if (hasCoreData) await SaveObjectVersionsToServer(_cancellationToken);
        EventManager.Fire(this, new UserDataUpdatedEvent());
    }

    public async Task SaveSecondaryDataAsync(string _saveReason, CancellationToken _cancellationToken = default,
        bool _onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        SecondaryData.completedFTUE = [.. SecondaryData.completedFTUE.Distinct()];
        if (ToSave([SaveKeys.SecondaryData], _onlySaveIfChanged) is not [_] keys) return;
        await Store.SaveAllAsync(Snapshots(keys), SmallAndFast, _saveReason, _cancellationToken);
        EventManager.Fire(this, new UserDataUpdatedEvent());
    }

    /// <param name="_saveKey">That of the core data, the secondary data or the goals.</param>
    public async Task SaveSpecificObjectData(string _saveKey, string _saveReason, CancellationToken _cancellationToken = default,
        bool _onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        if (_saveKey is not (SaveKeys.CoreData or SaveKeys.SecondaryData or SaveKeys.Goals)) throw InvalidKey(_saveKey);
        if (ToSave([_saveKey], _onlySaveIfChanged) is []) return;
        await RaiseVersions([_saveKey], _cancellationToken);
        await Store.SaveAsync(_saveKey, Snapshot(_saveKey), SmallAndFast, _saveReason, _cancellationToken);
        await SaveObjectVersionsToServer(_cancellationToken);
    }

    public Task SaveCustomisationAsync(string _saveReason, CancellationToken _cancellationToken = default,
        bool _onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.Customisation], _onlySaveIfChanged, VersionMember), _saveReason, _cancellationToken);

    public Task SaveGenericDataAsync(string _saveReason, CancellationToken _cancellationToken = default, bool _onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.GenericData], _onlySaveIfChanged, VersionMember), _saveReason, _cancellationToken);

    public Task SaveNarrativeDataAsync(string _saveReason, CancellationToken _cancellationToken = default,
        bool _onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.Narrative], _onlySaveIfChanged, VersionMember), _saveReason, _cancellationToken);

    /// <summary>Saves the generic data, the customisation, the narrative and the monetisation.</summary>
    public Task SaveAllUserFilesAsync(string _saveReason, CancellationToken _cancellationToken = default, bool _onlySaveIfChanged = true)
    {
        string[] keys = [SaveKeys.GenericData, SaveKeys.Customisation, SaveKeys.Narrative, SaveKeys.Monetisation];
        return SaveFiles(ToSave(keys, _onlySaveIfChanged), _saveReason, _cancellationToken);
    }

    public Task SaveNarrativeAndCustomisationFilesAsync(string _saveReason, CancellationToken _cancellationToken = default,
        bool _onlySaveIfChanged = true) =>
        SaveFiles(ToSave([SaveKeys.Customisation, SaveKeys.Narrative], _onlySaveIfChanged), _saveReason, _cancellationToken);

    /// <param name="_saveKeys">Any of those of the generic data, the customisation, the narrative and the started tasks.</param>
    public async Task SaveSpecificTitleDataKeys(IEnumerable<string> _saveKeys, string _saveReason,
        CancellationToken _cancellationToken = default, bool _onlySaveIfChanged = true)
    {
        if (BackendObjectSavingDisabled) return;
        HashSet<string> asked = [];
        foreach (string key in _saveKeys)
        {
            bool isKnown = key is SaveKeys.GenericData or SaveKeys.Customisation or SaveKeys.Narrative or SaveKeys.StartedNarrativeTasks;
            if (!isKnown || !asked.Add(key)) throw InvalidKey(key);
        }
        string[] keys = ToSave(asked, _onlySaveIfChanged);
        if (keys.Any(key => Part(key) is SafeSaveObject)) await SaveWithVersions(keys, _saveReason, _cancellationToken);
        else await Store.SaveAllAsync(Snapshots(keys), LargeAndModerate, _saveReason, _cancellationToken);
    }

    /// <summary>A failure is only logged.</summary>
    public Task SaveMonetisationDataAsync(string _saveReason, CancellationToken _cancellationToken = default,
        bool _onlySaveIfChanged = true) =>
        TrySaveFile(SaveKeys.Monetisation, _saveReason, _onlySaveIfChanged, _cancellationToken);

    /// <inheritdoc cref="SaveMonetisationDataAsync"/>
    public Task SaveNotificationDataAsync(string _saveReason, CancellationToken _cancellationToken = default,
        bool _onlySaveIfChanged = true) =>
        Notifications == mailboxStandIn
            ? Task.CompletedTask
            : TrySaveFile(SaveKeys.Notifications, _saveReason, _onlySaveIfChanged, _cancellationToken);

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

    /// <summary>Those of the keys that need saving.</summary>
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
