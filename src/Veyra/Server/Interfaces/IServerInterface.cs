using Newtonsoft.Json.Linq;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

/// <summary>Everything that the back end offers, by subject.</summary>
public interface IServerInterface
{
    IAuthenticationInterface Authentication { get; }
    IInventoryInterface Inventory { get; }
    IUserDataInterface UserData { get; }
    ITitleDataInterface TitleData { get; }
    ISocialInterface Social { get; }
    IServerScriptInterface ServerScript { get; }

    /// <summary>The server's time, with the hours that a developer has added to it.</summary>
    DateTime ServerTimeUTCNow { get; }

    /// <summary>The server's actual time.</summary>
    DateTime ServerTimeUTCNowNoDebug { get; }

    string ServerSettingsVersion { get; }
    string CatalogVersion { get; }

    /// <summary>Logs the device in and chooses the versions of scripts, catalogue and settings that fit this program.</summary>
    /// <exception cref="VersionException">There are none.</exception>
    Task Initialise();

    /// <summary>Runs once all services have finished their essentials.</summary>
    void InitFinal();
}

/// <summary>Runs the server's cloud functions.</summary>
public interface IServerScriptInterface
{
    /// <param name="functionName">"Entity-" or "Standard-", and the name.</param>
    /// <param name="version">The revision of the scripts; by default, the one for this program.</param>
    Task<JObject> ExecuteFunctionAsync(string functionName, Dictionary<string, object?>? args = null, Version version = default,
        CancellationToken cancellationToken = default, bool allowTelemetry = true);
}

/// <summary>Settings that are the same for all players. Most keys have a value for each version of the settings.</summary>
public interface ITitleDataInterface
{
    /// <exception cref="KeyNotFoundException">The server has no such key.</exception>
    Task<JToken> LoadAsync(string key, Version version = default, CancellationToken cancellationToken = default, bool nonVersioned = false);

    /// <inheritdoc cref="LoadAsync"/>
    Task<string> LoadRawAsync(string key, Version version = default, CancellationToken cancellationToken = default,
        bool nonVersioned = false);

    /// <summary>The keys that the game needs to start, each prefixed with its version.</summary>
    List<string> GetAllLoadKeys(Version version = default);
}

public interface ISocialInterface
{
    IAsyncEnumerable<IFriend> GetFriends(CancellationToken cancellationToken = default);
}

public interface IFriend
{
    /// <summary>The friend's player id.</summary>
    string Id { get; }

    /// <summary>Identifies the friend's picture.</summary>
    string? SocialId { get; }

    string? Name { get; }
}

/// <summary>The server answered a call with an error. The message tells whether to retry.</summary>
public sealed class BackendAPIException(string message) : Exception(message);

/// <summary>The server no longer serves this version of the program.</summary>
public sealed class VersionException(string message) : Exception(message);
