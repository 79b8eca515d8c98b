using Engine;
using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>The full loading screen: what the services are doing, and how many have started.</summary>
public sealed class PNL_Loading : UIPanel
{
    const float BarSmoothTime = 0.1f;

    [Authored] Label? loadingMessage;
    [Authored] Slider? loadingBar;
    float loadingProgressVelocity;

    protected override void OnTurnOn()
    {
        if (loadingMessage != null) ShowMessage(loadingMessage).Forget();
    }

    /// <summary>A frame later, so that the message of an earlier time isn't seen.</summary>
    static async Task ShowMessage(Label _message)
    {
        _message.Text = "";
        await Wait.NextFrame();
        if (_message != null) _message.Object.SetActive(true);
    }

    protected override void Update()
    {
        if (loadingMessage != null)
        {
            string message = ServiceProvider.LoadingServicesMessage;
            loadingMessage.Text = message.Length > 0 ? message : "Loading...";
        }
        if (loadingBar != null)
            loadingBar.Value = Damping.Approach(loadingBar.Value, ServiceProvider.PercentServicesLoaded, ref loadingProgressVelocity, BarSmoothTime, Clock.UnscaledDeltaTime);
    }
}
