using Newtonsoft.Json.Linq;

namespace Veyra.Server;

public enum UserDataStorageType
{
    /// <summary>The player's objects, which are always loaded together.</summary>
    SmallAndFast = 0,

    /// <summary>The player's keys and values.</summary>
    LargeAndModerate = 1,

    /// <summary>The player's files, where older accounts kept their keys and values.</summary>
    LargeAndSlow = 2,
}

/// <summary>Stores JSON for the player, and remembers the last copy that it saw of each key.</summary>
public interface IUserDataInterface
{
    Task SaveAsync(string _key, JToken _data, UserDataStorageType _storageType, string _saveReason,
        CancellationToken _cancellationToken = default, bool _forcePush = false);

    Task SaveAllAsync(IReadOnlyDictionary<string, JToken> _objects, UserDataStorageType _storageType, string _saveReason,
        CancellationToken _cancellationToken = default, bool _forcePush = false);

    /// <exception cref="KeyNotFoundException">Nothing is stored under this key.</exception>
    Task<JToken> LoadAsync(string _key, UserDataStorageType _storageType, CancellationToken _cancellationToken = default);

    /// <param name="_keys">Left out, all.</param>
    Task<IReadOnlyDictionary<string, JToken>> LoadAllAsync(UserDataStorageType _storageType, CancellationToken _cancellationToken = default,
        IReadOnlyList<string>? _keys = null);

    Task<int> GetStatisticValue(string _statisticName);

    void ClearDataCache();

    /// <summary>The last copy; null if there is none.</summary>
    JToken? GetCachedData(UserDataStorageType _type, string _key);

    /// <summary>Whether a value differs from the last copy, or there is none.</summary>
    /// <param name="_ignoredKey">A member that isn't compared.</param>
    bool CheckDataCache(UserDataStorageType _type, string _key, JToken _token, string? _ignoredKey = null);

    void UpdateDataCache(UserDataStorageType _type, string _key, JToken _token, string _changeReason, bool _pushDataChangedEvent);
}
