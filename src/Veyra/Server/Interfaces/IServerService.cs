using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>The server and the player's record, for services that need only a little of either.</summary>
public interface IServerService : IService
{
    IServerInterface Server { get; }

    bool UserLoggedIn { get; }

    /// <exception cref="InvalidOperationException">Nobody is logged in.</exception>
    IVeyraUser User { get; }

    /// <summary>The share by which prices in coins are increased.</summary>
    float SCPurchasableModifier { get; }

    /// <summary>The index of that modifier in the settings.</summary>
    int SCPurchasableModifierIndex { get; }

    /// <summary>Marks the player's account as a developer's.</summary>
    Task FlagAsDevUser();

    /// <summary>An item from this device's copy of the catalogue, or null.</summary>
    ICatalogItem? GetCatalogItemLocal(string? itemId, bool includeAbVariants = false, bool trim = true);

    /// <summary>Reports an event to the server, without waiting.</summary>
    void WriteTelemetryEvent(Dictionary<string, object?> data, string eventName, string group);
}

/// <summary>The minimum that other services need to know about a player.</summary>
public interface IVeyraUser
{
    /// <summary>Null until the first one has been loaded.</summary>
    IInventory? Inventory { get; }

    int CurrentMatch3Level { get; }
    int CurrentMainStoryChapter { get; }
    bool IsDevUser { get; }

    /// <summary>Runs a cloud function, and applies its changes to the record.</summary>
    /// <returns>The answer's "returnData"; without that, the whole answer.</returns>
    Task<JToken> RunGenericUpdateServerScript(string functionName, Dictionary<string, object?>? args = null,
        CancellationToken cancellationToken = default);
}
