using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.RemoteAssets;
using Larkspur.UIPanels;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Framework;

/// <summary>Fetches what the game needs before it starts, and asks the player to try again where that fails.</summary>
[DependsOn(typeof(UIPanelService), typeof(IAnalyticsInitService), typeof(IAnalyticsListenerService))]
public sealed class VeyraRemoteAssetsService : RemoteAssetService
{
    /// <summary>Says nothing of a download while there is none, as with all content on this device.</summary>
    public override string EssentialsLoadingMessage => DownloadSize == 0 ? "" : base.EssentialsLoadingMessage;

    public override async Task InitEssentials()
    {
        double start = Clock.RealTimeSinceStart;
        EventManager.Fire(this, new RemoteAssetDownloadStartEvent());
        await base.InitEssentials();
        EventManager.Fire(this,
            new RemoteAssetDownloadCompleteEvent { InitTime = (float)(Clock.RealTimeSinceStart - start), DownloadSize = DownloadSize });
    }

    /// <summary>The build's number may be what couldn't be read at first, and the server holds only another build.</summary>
    protected override async Task OpenContent()
    {
        try { await base.OpenContent(); }
        catch (ContentException)
        {
            await Utilities.RuntimeAddressableVariables.InitRuntimeVariables();
            await base.OpenContent();
        }
    }

    protected override async Task ShowDownloadFailedPopup()
    {
        var popup = Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupErrorRetry);
        ((IErrorRetryPopup)popup).ToggleCancelAvailable(false);
        if (Service.TryGet<ILocalisationService>() is { LocalisationInitialised: true })
            popup.SetTitle(FailureTexts.DownloadFailedTitle).SetBodyText(FailureTexts.DownloadFailedBody);
        else
        {
            popup.OnPopupShown(_ =>
            {
                popup.PopupTitle.OrNull()?.SetTextDirectly("Error Downloading Content");
                popup.PopupBody.OrNull()?.SetTextDirectly(
                    "Uh-Oh, an error occurred downloading content. Please confirm you are connected to the internet and hit retry.");
            });
        }
        await popup.ShowPopupAsync(_clearQueue: true);
    }
}
