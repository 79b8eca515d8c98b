using Engine;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>The full loading screen: what the services are doing, and how many have started.</summary>
public sealed class PNL_Loading : UIPanel
{
    const float BarSmoothTime = 0.1f;

    static readonly LocID waiting = "Loading";

    [Authored] Label? loadingMessage;
    [Authored] Slider? loadingBar;
    float loadingProgressVelocity;

    /// <summary>The tables are among the first things that are loaded.</summary>
    static string Waiting => Service.TryGet<ILocalisationService>() is { LocalisationInitialised: true } ? LocManager.GetTextViaLocHashID(waiting) : "Loading...";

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
            string message = ServiceProvider.LoadingServicesMessage.TrimEnd();     // it has a line end after each service
            loadingMessage.Text = message.Length > 0 ? message : Waiting;
        }
        if (loadingBar != null)
            loadingBar.Value = Damping.Approach(loadingBar.Value, ServiceProvider.PercentServicesLoaded, ref loadingProgressVelocity, BarSmoothTime, Clock.UnscaledDeltaTime);
    }
}
