using Backend.Client;
using Backend.Transport;
using Larkspur.Logging;
using Newtonsoft.Json.Linq;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

/// <summary>
/// Loads and saves the player's record on the server: JSON values by key, as objects (small and fast), as player data (large and moderate)
/// or as files (large and slow). Once begun, a load or save can't be cancelled.
/// </summary>
public sealed partial class BackendUserDataAdapter(BackendServerAdapter serverAdapter) : IUserDataInterface
{
    const string LogCategory = "Backend";

    static ClientAPI Client => BackendServerAdapter.ClientAPI;

    static DataAPI Data => BackendServerAdapter.DataAPI;

    /// <exception cref="KeyNotFoundException">Nothing was ever saved under the key.</exception>
    public async Task<JToken> LoadAsync(string key, UserDataStorageType storageType, CancellationToken cancellationToken) =>
        (await LoadAllAsync(storageType, cancellationToken, [key])).GetValueOrDefault(key)
        ?? throw new KeyNotFoundException($"Key '{key}' was not found in user storage '{storageType}'");

    /// <param name="wanted">Leave out to get all. Small objects are always loaded together.</param>
    public async Task<IReadOnlyDictionary<string, JToken>> LoadAllAsync(
        UserDataStorageType storageType, CancellationToken cancellationToken, IReadOnlyList<string>? wanted)
    {
        await serverAdapter.VerifyLoggedIn();
        string[] keys = [.. wanted ?? []];
        var values = storageType switch
        {
            UserDataStorageType.SmallAndFast => (await LoadWithSecondTry(Data.GetObjectsAsync)).Objects,
            UserDataStorageType.LargeAndModerate => Parsed(await LoadWithSecondTry(() => Client.GetPlayerDataAsync(keys))),
            _ => await LoadFiles(keys),
        };
        foreach (var (key, value) in values) UpdateDataCache(storageType, key, value, "", false);
        return values;
    }

    static Dictionary<string, JToken> Parsed(TextsResult texts) =>
        texts.Data.ToDictionary(text => text.Key, text => Wire.Parse(text.Value));

    static async Task<T> LoadWithSecondTry<T>(Func<Task<ApiAnswer<T>>> load) where T : class
    {
        try { return Verified(await load(), logError: false); }
        catch (Exception error) when (error is BackendAPIException or HttpRequestException)
        {
            Log.Warning(LogCategory, $"Failed to load user objects, trying a second time\n{error}");
        }
        return Verified(await load());
    }

    /// <returns>0 if the player doesn't have it, or after a server error.</returns>
    public async Task<int> GetStatisticValue(string statisticName)
    {
        var answer = await Client.GetStatisticsAsync(statisticName);
        try { return Verified(answer).Statistics.FirstOrDefault()?.Value ?? 0; }
        catch (BackendAPIException) { return 0; }
    }

    public Task SaveAsync(string key, JToken data, UserDataStorageType storageType, string saveReason,
        CancellationToken cancellationToken, bool forcePush) =>
        SaveAllAsync(new Dictionary<string, JToken> { [key] = data }, storageType, saveReason, cancellationToken, forcePush);

    public async Task SaveAllAsync(IReadOnlyDictionary<string, JToken> objects, UserDataStorageType storageType, string saveReason,
        CancellationToken cancellationToken, bool forcePush)
    {
        await serverAdapter.VerifyLoggedIn();
        if (objects.Count == 0) return;
        float patience = storageType == UserDataStorageType.LargeAndSlow ? 35 : 15;
        using var turn = await UpdateBackendDataLock.Lock($"Save all {storageType} for {saveReason}", true, patience);
        await BackendRateLimiter.WaitBackendReadyAsync(BackendRateLimiter.ApiCallType.EntityProfileUpdate);
        await (storageType switch
        {
            UserDataStorageType.SmallAndFast => SaveWithSecondTry(storageType, () => Data.SetObjectsAsync(objects)),
            UserDataStorageType.LargeAndModerate => SaveWithSecondTry(storageType, () => Client.SetPlayerDataAsync(Texts(objects))),
            UserDataStorageType.LargeAndSlow => SaveFiles(objects),
            _ => throw new InvalidOperationException($"Unrecognised storage type: {storageType}"),
        });
        foreach (var (key, value) in objects) UpdateDataCache(storageType, key, value, saveReason, true);
    }

    static Dictionary<string, string> Texts(IReadOnlyDictionary<string, JToken> values) =>
        values.ToDictionary(value => value.Key, value => value.Value.ToText());

    async Task SaveWithSecondTry(UserDataStorageType storageType, Func<Task<ApiAnswer<Done>>> save)
    {
        ApiAnswer<Done> answer;
        try { answer = await save(); }
        catch (HttpRequestException error)
        {
            Log.Warning(LogCategory, $"Save user data {storageType} failed with exception, retrying a second time.\n{error}");
            ClearDataCache();
            answer = await save();
        }
        VerifiedSave(answer);
    }

    /// <summary>After an error, it is unknown what the server has stored, so the next save must send everything.</summary>
    T VerifiedSave<T>(ApiAnswer<T> answer) where T : class
    {
        if (answer.Error != null) ClearDataCache();
        return Verified(answer);
    }
}
