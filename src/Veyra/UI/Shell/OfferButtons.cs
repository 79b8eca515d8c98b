using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>A button on the home screen for something on sale, with the time left.</summary>
public abstract class UI_OfferButton : Component
{
    long lastSecond;

    /// <summary>Called once a second.</summary>
    protected abstract void Refresh();

    /// <summary>Blocks the home screen's other buttons while the popup opens.</summary>
    protected static void Open(PanelID popup)
    {
        PNL_Hub.IsChangingState = true;
        UIStateTracker.CancelButtonPresses();
        Service.Get<UIPanelService>().GetPanel(popup).ShowPopupOnTop(_ => PNL_Hub.IsChangingState = false);
    }

    protected override void OnEnable() => lastSecond = 0;

    protected override void Update()
    {
        if (!ServerService.UserLoggedIn) return;
        long second = ServerService.ServerTimeUTCNow.Ticks / TimeSpan.TicksPerSecond;
        if (second == lastSecond) return;
        lastSecond = second;
        Refresh();
    }
}

/// <summary>Visible as long as its bundle can be bought.</summary>
public sealed class UI_HubBundleButton : UI_OfferButton
{
    const int DaysLeft = 365952049, HoursLeft = 395361477;

    [Authored] SceneObject? expires;
    [Authored] UILocLabelBase? expiresText;
    [Authored] string bundleId = "";
    [Authored] PanelID openPanelOnClick;
    ICatalogItem? catalogItem;

    public string BundleId => bundleId;

    public void Init()
    {
        catalogItem = ServerService.GetCatalogItem(bundleId, includeAbVariants: true);
        if (ServerService.UserLoggedIn) Refresh();
    }

    public void UI_BundleButtonClicked()
    {
        if (PNL_Hub.IsChangingState) return;
        PNL_Hub.Clicked("home_offerPlacement");
        Open(openPanelOnClick);
    }

    internal static LocStruct Describe(TimeSpan left) => left.TotalHours > 48
        ? new(new LocID(DaysLeft), [$"{left.TotalDays:0}"])
        : new(new LocID(HoursLeft), [$"{(int)left.TotalHours}:{TimeText.Minutes(left)}"]);

    protected override void Refresh()
    {
        if (catalogItem is not { } item || ServerService.User.OwnsItem(item)
            || !item.ShouldShowItemInHub() || !ServerService.IsItemViewable(item))
        {
            Object.SetActive(false);
            return;
        }
        Object.SetActive(true);
        var end = Service.Get<ServerService.CatalogFilterService>().GetItemExpiryTime(item.ItemId, startViewTimer: true);
        expires.OrNull()?.SetActive(end != default);
        if (end != default) expiresText.OrNull()?.Set(Describe(end - ServerService.ServerTimeUTCNow));
    }
}

/// <summary>Visible until the running offer ends.</summary>
public sealed class UI_LimitedTimeOfferButton : UI_OfferButton
{
    [Authored] UILocLabelBase timeRemainingTextRef = null!;

    public void Show() => Object.SetActive(true);

    public void Hide() => Object.SetActive(false);

    public void UI_LTOButtonClicked()
    {
        if (!PNL_Hub.IsChangingState) Open(UIPopupIds.PopupLTOBundles);
    }

    protected override void Refresh()
    {
        var offers = Service.Get<LimitedTimeOfferService>();
        if (offers.HasOfferExpired(ServerService.User.Monetisation.ActiveLimitedTimeOfferId)) Hide();
        else timeRemainingTextRef.SetTextDirectly(offers.RemainingTimeText);
    }
}
