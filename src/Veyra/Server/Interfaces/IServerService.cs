using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>The server and the player's record on it, for those who need little of either.</summary>
public interface IServerService : IService
{
    IServerInterface Server { get; }

    bool UserLoggedIn { get; }

    /// <exception cref="InvalidOperationException">Nobody is logged in.</exception>
    IVeyraUser User { get; }

    /// <summary>The share of itself that is added to a price in coins.</summary>
    float SCPurchasableModifier { get; }

    /// <summary>Which of the settings' modifiers that is.</summary>
    int SCPurchasableModifierIndex { get; }

    /// <summary>Marks the player's account as a developer's.</summary>
    Task FlagAsDevUser();

    /// <summary>An item of the catalogue as this device knows it, or null.</summary>
    ICatalogItem? GetCatalogItemLocal(string? itemId, bool includeAbVariants = false, bool trim = true);

    /// <summary>Tells the server of an event, without waiting.</summary>
    void WriteTelemetryEvent(Dictionary<string, object?> data, string eventName, string group);
}

/// <summary>The least that there is to know of a player.</summary>
public interface IVeyraUser
{
    /// <summary>Null until the first has arrived.</summary>
    IInventory? Inventory { get; }

    int CurrentMatch3Level { get; }
    int CurrentMainStoryChapter { get; }
    bool IsDevUser { get; }

    /// <summary>Runs a cloud function, and takes what it has changed into the record.</summary>
    /// <returns>The answer's "returnData"; without that, the whole answer.</returns>
    Task<JToken> RunGenericUpdateServerScript(string functionName, Dictionary<string, object?>? args = null,
        CancellationToken cancellationToken = default);
}
