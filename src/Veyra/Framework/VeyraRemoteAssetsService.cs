using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.RemoteAssets;
using Larkspur.UIPanels;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Framework;

/// <summary>Downloads what the game needs before it starts, and asks the player to retry if that fails.</summary>
[DependsOn(typeof(UIPanelService), typeof(IAnalyticsInitService), typeof(IAnalyticsListenerService))]
public sealed class VeyraRemoteAssetsService : RemoteAssetService
{
    /// <summary>Doesn't mention a download if there is none, as when all content is on this device.</summary>
    public override string EssentialsLoadingMessage => DownloadSize == 0 ? "" : base.EssentialsLoadingMessage;

    public override async Task InitEssentials()
    {
        double start = Clock.RealTimeSinceStart;
        EventManager.Fire(this, new RemoteAssetDownloadStartEvent());
        await base.InitEssentials();
        EventManager.Fire(this,
            new RemoteAssetDownloadCompleteEvent { InitTime = (float)(Clock.RealTimeSinceStart - start), DownloadSize = DownloadSize });
    }

    /// <summary>Reads the build number again: it may have been unreadable at first, and the server may only have another build.</summary>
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
