using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using static Veyra.Server.UserDataStorageType;

namespace Veyra.Server;

// Loading. A part that isn't stored starts with its defaults.
public sealed partial class User
{
    static readonly JsonSerializer plainReader = new(), lenientReader = new() { Converters = { new CoreDataJsonConverter() } };

    /// <summary>What older accounts keep in files, each with the default for accounts without it.</summary>
    static readonly (string Key, Func<object> New)[] formerFiles =
    [
        (SaveKeys.GenericData, () => new GenericData()), (SaveKeys.Monetisation, () => new Monetisation()),
        (SaveKeys.Narrative, () => new Narrative()), (SaveKeys.Customisation, () => new Customisation()),
        (SaveKeys.GiftedLives, () => new GiftedLives()), (SaveKeys.Notifications, () => new Notifications()),
    ];

    /// <summary>The empty mailbox that is shown when the real one couldn't be loaded. It must not overwrite that.</summary>
    Notifications? mailboxStandIn;

    /// <summary>All of the player's keys as last loaded, including those that services manage themselves.</summary>
    public IReadOnlyDictionary<string, JToken>? DownloadedUserData { get; private set; }

    /// <summary>By name; null while they aren't known.</summary>
    public Dictionary<string, int>? loadedStatistics { get; private set; }

    public bool DownloadingNotifications { get; private set; }

    /// <summary>Loads the core data, the secondary data, the goals and a developer's switches.</summary>
    public async Task<bool> FetchFastUserDataAsync(CancellationToken cancellationToken = default)
    {
        var stored = await Store.LoadAllAsync(SmallAndFast, cancellationToken);
        CoreData = Read<UserCoreData>(stored, SaveKeys.CoreData, lenientReader);
        SecondaryData = Read<UserSecondaryData>(stored, SaveKeys.SecondaryData, lenientReader);
        ReplaceGoals(Read<GoalData>(stored, SaveKeys.Goals));
        DevData = Read<DevData>(stored, SaveKeys.Dev);
        return true;
    }

    /// <summary>Loads the other parts. Those that are still in files, or nowhere yet, are stored with the rest first.</summary>
    public async Task<bool> FetchAndMigratePlayerTitleDataAsync(CancellationToken cancellationToken = default)
    {
        var stored = DownloadedUserData = await Store.LoadAllAsync(LargeAndModerate, cancellationToken);
        if (formerFiles.Any(file => !stored.ContainsKey(file.Key))) stored = DownloadedUserData = await MigrateFiles(stored);
        SavedObjectVersions = Read<SavedObjectVersions>(stored, SaveKeys.Versions);
        StartedNarrativeTasks = Read<StartedNarrativeTasks>(stored, SaveKeys.StartedNarrativeTasks);
        GenericData = Read<GenericData>(stored, SaveKeys.GenericData);
        Monetisation = Read<Monetisation>(stored, SaveKeys.Monetisation);
        Narrative = Read<Narrative>(stored, SaveKeys.Narrative);
        Customisation = Read<Customisation>(stored, SaveKeys.Customisation);
        GiftedLives = Read<GiftedLives>(stored, SaveKeys.GiftedLives);
        Notifications = Read<Notifications>(stored, SaveKeys.Notifications);
        return true;
    }

    /// <summary>Finds out whether the player is a developer. It never fails.</summary>
    /// <returns>Whether the server answered.</returns>
    public async Task<bool> FetchStatistics(CancellationToken cancellationToken = default)
    {
        try
        {
            var answer = BackendServerAdapter.Verified(await BackendServerAdapter.ClientAPI.GetStatisticsAsync(), false);
            loadedStatistics = [];
            foreach (var statistic in answer.Statistics) loadedStatistics[statistic.Name] = statistic.Value;
            NoteDeveloperStatistic(loadedStatistics.GetValueOrDefault(DeveloperStatistic));
            return true;
        }
        catch (Exception)
        {
            (loadedStatistics, IsDevUser) = (null, false);
            return false;
        }
    }

    /// <param name="ignoreFailure">Uses an empty mailbox if the server can't be reached.</param>
    public async Task<Notifications> DownloadNotifications(bool ignoreFailure = false, CancellationToken cancellationToken = default)
    {
        DownloadingNotifications = true;
        try { return Notifications = await Reload<Notifications>(SaveKeys.Notifications, cancellationToken) ?? Notifications; }
        catch (Exception) when (ignoreFailure) { return Notifications = mailboxStandIn = new(); }
        finally { DownloadingNotifications = false; }
    }

    public async Task WaitDownloadingNotifications() => await Wait.Until(() => !DownloadingNotifications);

    public async Task<GiftedLives> DownloadGiftedLives(CancellationToken cancellationToken = default) =>
        GiftedLives = await Reload<GiftedLives>(SaveKeys.GiftedLives, cancellationToken) ?? GiftedLives;

    async Task<Dictionary<string, JToken>> MigrateFiles(IReadOnlyDictionary<string, JToken> stored)
    {
        var missing = formerFiles.Where(file => !stored.ContainsKey(file.Key)).ToList();
        var listed = BackendServerAdapter.Verified(await BackendServerAdapter.DataAPI.ListFilesAsync()).Files.Select(file => file.FileName);
        string[] inFiles = [.. missing.Select(file => file.Key).Where(listed.Contains)];
        var files = inFiles is [] ? null : await Store.LoadAllAsync(LargeAndSlow, default, inFiles);
        Dictionary<string, JToken> migrated = [];
        foreach (var (key, begin) in missing)
        {
            migrated[key] = !inFiles.Contains(key) ? JObject.FromObject(begin(), plainReader)
                : files!.GetValueOrDefault(key) ?? throw new InvalidOperationException("Failed to migrate file " + key);
        }
        await Store.SaveAllAsync(migrated, LargeAndModerate, "Data migration from files", forcePush: true);
        return new(stored.Concat(migrated));
    }

    /// <returns>Null if the stored value is null.</returns>
    async Task<T?> Reload<T>(string key, CancellationToken cancel) where T : class, new() =>
        await LoadIfStored(key, cancel) is { } json ? json.ToObject<T>(plainReader) : new();

    async Task<JToken?> LoadIfStored(string key, CancellationToken cancel)
    {
        try { return await Store.LoadAsync(key, StorageOf(key), cancel); }
        catch (KeyNotFoundException) { return null; }
    }

    static T Read<T>(IReadOnlyDictionary<string, JToken> stored, string key, JsonSerializer? reader = null) where T : class, new() =>
        stored.GetValueOrDefault(key)?.ToObject<T>(reader ?? plainReader) ?? new();
}
