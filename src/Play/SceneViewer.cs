using Engine;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;
using Veyra.Tutorial;

namespace Play;

/// <summary>Plays one scene of the story, for a temporary player who can afford every answer.</summary>
static class SceneViewer
{
    const int Purse = 5000;

    public static bool IsScene(string? address) => address != null && ContentCatalogue.Has<NarrativeGraph>(address);

    /// <summary>Waits for the game to start. The program ends when the scene does.</summary>
    public static async Task Play(string address)
    {
        await Wait.Until(() => GameFrameworkBootstrapper.FrameworkInitialised && GameFSM.FSM.IsInState("Splash"));
        await Wait.While(() => Service.Get<ILoadingTransitionService>().IsCovering);
        Service.Get<FTUEService>().ToggleFTUEEnabled(false);
        foreach (string currency in (string[])[Currency.CoinsCode, Currency.CoinTokensCode])
            await ServerService.Server.Inventory.GrantVirtualCurrencyAsync(currency, Purse, default);
        await ServerService.User.FetchInventory();
        var request = new RequestNarrativeViaAddressableKey { narrativeAddress = address, onNarrativeCompleted = GameLoop.Quit };
        EventManager.Fire(NarrativeController.Instance, request);
    }
}
