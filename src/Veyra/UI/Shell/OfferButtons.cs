using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>A button of the home screen that leads to something for sale, and tells how long that lasts.</summary>
public abstract class UI_OfferButton : Component
{
    const string HubState = "Hub";

    long lastSecond;

    /// <summary>Once a second.</summary>
    protected abstract void Refresh();

    /// <summary>False while the home screen is on its way elsewhere.</summary>
    protected static bool TryTakePress()
    {
        if (UIStateTracker.IsLockedUIState(HubState)) return false;
        UIStateTracker.SetLockedUIState(HubState, true);
        UIStateTracker.CancelButtonPresses();
        return true;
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

/// <summary>There for as long as its bundle can be bought.</summary>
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
        catalogItem = ServerService.GetCatalogItem(bundleId, _includeAbVariants: true);
        if (ServerService.UserLoggedIn) Refresh();
    }

    public void UI_BundleButtonClicked()
    {
        if (!TryTakePress()) return;
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = "homeScreen", ButtonId = "home_offerPlacement" });
        Service.Get<UIPanelService>().GetPanel(openPanelOnClick).ShowPopup(_clearQueue: true);
    }

    internal static LocStruct Describe(TimeSpan left) => left.TotalHours > 48
        ? new(new LocID(DaysLeft), [$"{left.TotalDays:0}"])
        : new(new LocID(HoursLeft), [$"{(int)left.TotalHours}:{left.Minutes:00}:{left.Seconds:00}"]);

    protected override void Refresh()
    {
        if (catalogItem is not { } item || ServerService.User.OwnsItem(item)
            || !item.ShouldShowItemInHub() || !ServerService.IsItemViewable(item))
        {
            Object.SetActive(false);
            return;
        }
        Object.SetActive(true);
        var end = Service.Get<ServerService.CatalogFilterService>().GetItemExpiryTime(item.ItemId, _startViewTimer: true);
        expires.OrNull()?.SetActive(end != default);
        if (end != default) expiresText.OrNull()?.Set(Describe(end - ServerService.ServerTimeUTCNow));
    }
}

/// <summary>There until the running offer is over.</summary>
public sealed class UI_LimitedTimeOfferButton : UI_OfferButton
{
    [Authored] Label timeRemainingTextRef = null!;

    public void Show() => Object.SetActive(true);

    public void Hide() => Object.SetActive(false);

    public void UI_LTOButtonClicked()
    {
        if (TryTakePress()) Service.Get<UIPanelService>().GetPanel(UIPopupIds.PopupLTOBundles).ShowPopup();
    }

    protected override void Refresh()
    {
        var offers = Service.Get<LimitedTimeOfferService>();
        if (offers.HasOfferExpired(ServerService.User.Monetisation.ActiveLimitedTimeOfferId)) Hide();
        else timeRemainingTextRef.Text = offers.RemainingTimeText;
    }
}
