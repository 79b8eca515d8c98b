using Engine;
using Larkspur.GameFramework;

namespace Veyra.Framework;

/// <summary>Tells what the services are doing and how many have started, until the game leaves its loading state.</summary>
public sealed class StartUpScreen : Component
{
    /// <summary>Of the way that is left, how much the bar goes in a second.</summary>
    const float BarSpeed = 8;

    [Authored] Label loadingMessage = null!;
    [Authored] Slider loadingBar = null!;

    protected override void Update()
    {
        if (GameFrameworkBootstrapper.FrameworkInitialised && !GameFSM.FSM.IsInState("Loading"))
        {
            Destroy(Object);
            return;
        }
        string message = ServiceProvider.LoadingServicesMessage;
        loadingMessage.Text = message.Length > 0 ? message : "Loading...";
        loadingBar.Value += (ServiceProvider.PercentServicesLoaded - loadingBar.Value) * Math.Min(1, BarSpeed * Clock.UnscaledDeltaTime);
    }
}
