using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.Store;

/// <summary>A one-time present of credits for a player who has come a long way.</summary>
public sealed class PreWarmerService : IService
{
    public bool ShouldShowPreWarmer =>
        Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("prewarmer_enabled", true, false)
        && ServerService.User.CoreData is { PreWarmerReceived: false } core
        && core.Match3Level >= VeyraServerSettings.Settings.PreWarmerSettings.EnabledFromLevel;

    public async Task ClaimPreWarmer()
    {
        await CloudFunction.Run("Entity-ClaimPreWarmer");
        EventManager.Fire(this, new PreWarmerClaimedEvent());
    }
}
