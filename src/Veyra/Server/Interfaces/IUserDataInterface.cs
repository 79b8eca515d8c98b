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

/// <summary>Stores JSON for the player, and caches the last copy of each key.</summary>
public interface IUserDataInterface
{
    Task SaveAsync(string key, JToken data, UserDataStorageType storageType, string saveReason,
        CancellationToken cancellationToken = default, bool forcePush = false);

    Task SaveAllAsync(IReadOnlyDictionary<string, JToken> objects, UserDataStorageType storageType, string saveReason,
        CancellationToken cancellationToken = default, bool forcePush = false);

    /// <exception cref="KeyNotFoundException">Nothing is stored under this key.</exception>
    Task<JToken> LoadAsync(string key, UserDataStorageType storageType, CancellationToken cancellationToken = default);

    /// <param name="keys">Leave out to get all.</param>
    Task<IReadOnlyDictionary<string, JToken>> LoadAllAsync(UserDataStorageType storageType, CancellationToken cancellationToken = default,
        IReadOnlyList<string>? keys = null);

    Task<int> GetStatisticValue(string statisticName);

    void ClearDataCache();

    /// <summary>The cached copy; null if there is none.</summary>
    JToken? GetCachedData(UserDataStorageType type, string key);

    /// <summary>Whether a value differs from the cached copy, or isn't cached.</summary>
    /// <param name="ignoredKey">A member to leave out of the comparison.</param>
    bool CheckDataCache(UserDataStorageType type, string key, JToken token, string? ignoredKey = null);

    void UpdateDataCache(UserDataStorageType type, string key, JToken token, string changeReason, bool pushDataChangedEvent);
}
