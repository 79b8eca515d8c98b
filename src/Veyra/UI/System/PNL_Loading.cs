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

    /// <summary>In English until the text tables are loaded, which is early on.</summary>
    static string Waiting =>
        Service.TryGet<ILocalisationService>() is { LocalisationInitialised: true }
            ? LocManager.GetTextViaLocHashID(waiting)
            : "Loading...";

    /// <summary>Shows the message from the first frame, as it takes over from another loading screen at startup.</summary>
    protected override void OnTurnOn() => ShowMessage();

    protected override void Update()
    {
        ShowMessage();
        if (loadingBar != null)
            loadingBar.Value = Damping.Approach(loadingBar.Value, ServiceProvider.PercentServicesLoaded, ref loadingProgressVelocity,
                BarSmoothTime, Clock.UnscaledDeltaTime);
    }

    void ShowMessage()
    {
        if (loadingMessage == null) return;
        string message = ServiceProvider.LoadingServicesMessage.TrimEnd();     // it has a line end after each service
        loadingMessage.Text = message.Length > 0 ? message : Waiting;
        loadingMessage.Object.SetActive(true);
    }
}
