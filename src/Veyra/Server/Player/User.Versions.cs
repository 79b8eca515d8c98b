using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Veyra.Analytics;
using Veyra.Core;

namespace Veyra.Server;

// Keeps this device from overwriting what another has saved in the meantime.
public sealed partial class User
{
    /// <summary>Allows only one download of the versions, or one check against them, at a time.</summary>
    static MainThreadLock saveSafetyLock = new();

    /// <summary>Another device has saved since this one loaded, so no checked save succeeds from now on.</summary>
    bool isOutOfDate;

    /// <summary>The popup that says so, shown only once however many saves find out.</summary>
    Task? farewell;

    public bool SaveObjectCacheEnabled { get; private set; }
    public bool SaveObjectCached { get; private set; }

    /// <summary>Lets the saves that follow share one download of the versions, until <see cref="ClearSaveObjectVersionsCache"/>.</summary>
    public void EnableCachingSaveObjectVersions() => SaveObjectCacheEnabled = true;

    public void ClearSaveObjectVersionsCache() => SaveObjectCacheEnabled = SaveObjectCached = false;

    public async Task<SavedObjectVersions> DownloadSaveObjectVersions(CancellationToken cancellationToken = default)
    {
        using var hold = await saveSafetyLock.Lock("Download Save object Versions");
        if (SaveObjectCached) return SavedObjectVersions;
        SavedObjectVersions = await Reload<SavedObjectVersions>(SaveKeys.Versions, cancellationToken) ?? SavedObjectVersions;
        SaveObjectCached = SaveObjectCacheEnabled;
        return SavedObjectVersions;
    }

    public Task SaveObjectVersionsToServer(CancellationToken cancellationToken = default) =>
        Store.SaveAsync(
            SaveKeys.Versions, Snapshot(SaveKeys.Versions), StorageOf(SaveKeys.Versions), "Update save data versions", cancellationToken);

    public void AppendObjectVersionsForBatchSave(Dictionary<string, JToken> objects) =>
        objects[SaveKeys.Versions] = Snapshot(SaveKeys.Versions);

    async Task RaiseVersions(string[] keys, CancellationToken cancel)
    {
        await DownloadSaveObjectVersions(cancel);
        foreach (string key in keys)
            if (Part(key) is SafeSaveObject) await PerformSaveSafetyChecks(key, cancel);
    }

    /// <summary>
    /// Gives an object its next version. If the stored copy is newer, the game ends, and this never returns. It takes a key rather than the
    /// object, because an answer may replace the object during any await.
    /// </summary>
    async Task PerformSaveSafetyChecks(string key, CancellationToken cancel)
    {
        using (await saveSafetyLock.Lock($"Perform save safety check on {Current().GetType().FullName}"))
        {
            string id = Current().ObjectId;
            if (!Current().CanSafelySave || Current().ObjVer < SavedObjectVersions.GetObjectVersion(id))
            {
                if (Current().CanSafelySave)
                    EngineLog.Warning($"Local object '{id}' version is less than stored version. Downloading remote object to compare");
                else
                    EngineLog.Error(
                        $"Object {id} reported that it is not safe to save. Downloading to compare with remote server version.");
                var stored = await LoadIfStored(key, cancel) as JObject;
                long storedVersion = (long?)stored?[VersionMember] ?? 0;
                if (Current().ObjVer < storedVersion) ReportMismatch(key, stored!, storedVersion);
                else EngineLog.Info($"Local version of {id} is greater than or equal to remote version. Saving.");
            }
            if (!isOutOfDate)
            {
                SavedObjectVersions.SetObjectVersion(id, ++Current().ObjVer);
                return;
            }
        }
        await (farewell ??= TellPlayerAndQuit());

        SafeSaveObject Current() => (SafeSaveObject)Part(key);
    }

    void ReportMismatch(string key, JObject stored, long storedVersion)
    {
        isOutOfDate = true;
        var local = (SafeSaveObject)Part(key);
        string versions = $"object {local.ObjectId}. Local version: {local.ObjVer}, remote version: {storedVersion}";
        try
        {
            string contents =
                $"Local Contents: {Snapshot(key).ToString(Formatting.None)}, Remote Contents: {stored.ToString(Formatting.None)}";
            AnalyticsManager.ReportException(new InvalidOperationException($"Save data version mis-match for {versions}\n{contents}"));
        }
        catch (JsonException)
        {
            AnalyticsManager.ReportException(
                new InvalidOperationException($"Failed to log the save data version mis-match for {versions}"));
        }
    }

    static async Task TellPlayerAndQuit()
    {
        await Service.Get<UIPanelService>().GetPopup(UIPopupIds.SaveDataMisMatch).ShowPopupAsync(_clearQueue: true);
        await ServerService.Quit();
    }
}
