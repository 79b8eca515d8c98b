using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>The server and the player's record on it, as the rest of the game sees them.</summary>
public interface IServerService : IService
{
    IServerInterface Server { get; }

    bool UserLoggedIn { get; }

    /// <exception cref="InvalidOperationException">Nobody is logged in.</exception>
    IVeyraUser User { get; }

    /// <summary>Marks the player's account as a developer's.</summary>
    Task FlagAsDevUser();

    /// <summary>An item of the catalogue as this device knows it, or null.</summary>
    ICatalogItem? GetCatalogItemLocal(string _itemId);
}
