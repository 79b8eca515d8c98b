using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>
/// A stand-in until there is a server: the settings come from the content and the time from this device, and nobody is logged in.
/// </summary>
public sealed class ServerService : IServiceAsync, IServerService, IServerInterface
{
    const string Settings = "settings/server-settings";

    public string EssentialsLoadingMessage => "";
    public string FinalLoadingMessage => "";
    public IServerInterface Server => this;
    public DateTime ServerTimeUTCNow => Clock.UtcNow;
    public bool UserLoggedIn => false;
    public IVeyraUser User => throw new InvalidOperationException("No user is currently logged in");

    public async Task InitEssentials() => VeyraServerSettings.UpdateSettings(await VeyraAssets.LoadAssetAsync<VeyraServerSettings>(Settings));

    public Task InitFinal()
    {
#if !DEBUG
        if (!VeyraServerSettings.Settings.DebugToolsEnabled) LoggingSettings.DisableVerboseLogging();
#endif
        return Task.CompletedTask;
    }

    public Task FlagAsDevUser()
    {
        EngineLog.Warning("Not flagging user as dev user as no user currently logged in.");
        return Task.CompletedTask;
    }

    public ICatalogItem? GetCatalogItemLocal(string _itemId) => null;
}
