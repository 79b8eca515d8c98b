using Backend.Client;
using Backend.Transport;
using Larkspur.Logging;
using Newtonsoft.Json.Linq;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

/// <summary>
/// Loads and saves what the player's record keeps on the server: JSON values by key, as objects (small and fast), as player data (large
/// and moderate) or as files (large and slow). A load or save that has begun runs to its end, whoever cancels.
/// </summary>
public sealed partial class BackendUserDataAdapter(BackendServerAdapter serverAdapter) : IUserDataInterface
{
    const string LogCategory = "Backend";

    static ClientAPI Client => BackendServerAdapter.ClientAPI;

    static DataAPI Data => BackendServerAdapter.DataAPI;

    /// <exception cref="KeyNotFoundException">Nothing was ever saved under the key.</exception>
    public async Task<JToken> LoadAsync(string _key, UserDataStorageType _storageType, CancellationToken _cancellationToken) =>
        (await LoadAllAsync(_storageType, _cancellationToken, [_key])).GetValueOrDefault(_key)
        ?? throw new KeyNotFoundException($"Key '{_key}' was not found in user storage '{_storageType}'");

    /// <param name="_keys">None asks for all. Of the small objects all come in any case.</param>
    public async Task<IReadOnlyDictionary<string, JToken>> LoadAllAsync(
        UserDataStorageType _storageType, CancellationToken _cancellationToken, IReadOnlyList<string>? _keys)
    {
        await serverAdapter.VerifyLoggedIn();
        string[] keys = [.. _keys ?? []];
        var values = _storageType switch
        {
            UserDataStorageType.SmallAndFast => (await LoadWithSecondTry(Data.GetObjectsAsync)).Objects,
            UserDataStorageType.LargeAndModerate => Parsed(await LoadWithSecondTry(() => Client.GetPlayerDataAsync(keys))),
            _ => await LoadFiles(keys),
        };
        foreach (var (key, value) in values) UpdateDataCache(_storageType, key, value, "", false);
        return values;
    }

    static Dictionary<string, JToken> Parsed(TextsResult _texts) =>
        _texts.Data.ToDictionary(text => text.Key, text => Wire.Parse(text.Value));

    static async Task<T> LoadWithSecondTry<T>(Func<Task<ApiAnswer<T>>> _load) where T : class
    {
        try { return Verified(await _load(), _logError: false); }
        catch (Exception error) when (error is BackendAPIException or HttpRequestException)
        {
            Log.Warning(LogCategory, $"Failed to load user objects, trying a second time\n{error}");
        }
        return Verified(await _load());
    }

    /// <returns>0 for one that the player doesn't have, and after an error of the server.</returns>
    public async Task<int> GetStatisticValue(string _statisticName)
    {
        var answer = await Client.GetStatisticsAsync(_statisticName);
        try { return Verified(answer).Statistics.FirstOrDefault()?.Value ?? 0; }
        catch (BackendAPIException) { return 0; }
    }

    public Task SaveAsync(string _key, JToken _data, UserDataStorageType _storageType, string _saveReason,
        CancellationToken _cancellationToken, bool _forcePush) =>
        SaveAllAsync(new Dictionary<string, JToken> { [_key] = _data }, _storageType, _saveReason, _cancellationToken, _forcePush);

    public async Task SaveAllAsync(IReadOnlyDictionary<string, JToken> _objects, UserDataStorageType _storageType, string _saveReason,
        CancellationToken _cancellationToken, bool _forcePush)
    {
        await serverAdapter.VerifyLoggedIn();
        if (_objects.Count == 0) return;
        float patience = _storageType == UserDataStorageType.LargeAndSlow ? 35 : 15;
        using var turn = await UpdateBackendDataLock.Lock($"Save all {_storageType} for {_saveReason}", true, patience);
        await BackendRateLimiter.WaitBackendReadyAsync(BackendRateLimiter.ApiCallType.EntityProfileUpdate);
        await (_storageType switch
        {
            UserDataStorageType.SmallAndFast => SaveWithSecondTry(_storageType, () => Data.SetObjectsAsync(_objects)),
            UserDataStorageType.LargeAndModerate => SaveWithSecondTry(_storageType, () => Client.SetPlayerDataAsync(Texts(_objects))),
            UserDataStorageType.LargeAndSlow => SaveFiles(_objects),
            _ => throw new InvalidOperationException($"Unrecognised storage type: {_storageType}"),
        });
        foreach (var (key, value) in _objects) UpdateDataCache(_storageType, key, value, _saveReason, true);
    }

    static Dictionary<string, string> Texts(IReadOnlyDictionary<string, JToken> _values) =>
        _values.ToDictionary(value => value.Key, value => value.Value.ToText());

    async Task SaveWithSecondTry(UserDataStorageType _storageType, Func<Task<ApiAnswer<Done>>> _save)
    {
        ApiAnswer<Done> answer;
        try { answer = await _save(); }
        catch (HttpRequestException error)
        {
            Log.Warning(LogCategory, $"Save user data {_storageType} failed with exception, retrying a second time.\n{error}");
            ClearDataCache();
            answer = await _save();
        }
        VerifiedSave(answer);
    }

    /// <summary>After an error nobody knows what the server holds, so the next save has to send everything.</summary>
    T VerifiedSave<T>(ApiAnswer<T> _answer) where T : class
    {
        if (_answer.Error != null) ClearDataCache();
        return Verified(_answer);
    }
}
