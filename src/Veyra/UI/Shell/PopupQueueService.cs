using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json;
using Veyra.Core;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.Store;
using static Veyra.Store.LimitedTimeOfferService;

namespace Veyra.UI;

/// <summary>
/// Chooses the one offer, if any, to show when the player comes home: a new one at once; the others take turns, with a pause
/// between them. Turns and pauses survive a restart.
/// </summary>
[DependsOn(typeof(LimitedTimeOfferService), typeof(UIPanelService), typeof(ServerService))]
public sealed class PopupQueueService : IServiceStandard
{
    const string TimeOfLastPopupSaveKey = "PopupQueueLastTime", PreviousQueueOrderSaveKey = "PopupQueueLastOrder";
    const float RunningOfferPriority = 100;

    sealed record PopupInfo(PanelID popupId, Func<bool> conditionDelegate, Action? callbackWhenOpened, float priority);

    static readonly OrderedDictionary<string, PanelID> bundleItemPopups = [];

    List<PopupInfo> priorityPopupQueue = [], popupQueue = [];

    /// <summary>Indices into <see cref="popupQueue"/>, in the order in which they are tried.</summary>
    List<int> queueOrderIndices = [];

    DateTime timeOfLastPopup;
    long minutesBetweenPopups = 20;

    public bool PopupsEnabled { get; private set; } = true;

    static DateTime Now => ServerService.ServerTimeUTCNow;

    static LimitedTimeOfferService Offers => Service.Get<LimitedTimeOfferService>();

    [ProgramLoad]
    static void ForgetBundles() => bundleItemPopups.Clear();

    /// <summary>Registers the popup that shows a bundle.</summary>
    public static void AddBundlePopup(string bundleItemID, PanelID panelID) => bundleItemPopups[bundleItemID] = panelID;

    public void TogglePopupsEnabled(bool enabled) => PopupsEnabled = enabled;

    public void InitEssentials() { }

    public void InitFinal()
    {
        timeOfLastPopup = Stored(TimeOfLastPopupSaveKey, nameof(InitFinal),
            text => new DateTime(JsonConvert.DeserializeObject<long>(text)));
        if (timeOfLastPopup > Now) timeOfLastPopup = default;
        if (Service.Get<IRemoteConfigService>().ConfigValues.TryGetValue("popup_queue_cooldown_time_mins", out var minutes))
            minutesBetweenPopups = minutes.LongValue;
    }

    /// <summary>Shows at most one popup, and completes when it is closed.</summary>
    public async Task CheckForQueuedPopup()
    {
        if (!PopupsEnabled || !EmbeddedScriptService.ExecuteCustom<bool>("PromoPopupsEnabled")) return;
        InitQueues();
        if (priorityPopupQueue.Find(popup => popup.conditionDelegate()) is { } unseen)
        {
            await Open(unseen);
            return;
        }
        if ((Now - timeOfLastPopup).TotalMinutes < minutesBetweenPopups) return;
        int turn = queueOrderIndices.FindIndex(index => popupQueue[index].conditionDelegate());
        if (turn < 0) return;
        int chosen = queueOrderIndices[turn];
        queueOrderIndices.RemoveAt(turn);
        queueOrderIndices.Add(chosen);
        LocalSaveData.SetString(PreviousQueueOrderSaveKey, JsonConvert.SerializeObject(queueOrderIndices));
        await Open(popupQueue[chosen]);
    }

    /// <summary>Rebuilt on each return home, as the catalogue may have changed.</summary>
    void InitQueues()
    {
        var latestFirst = AllLimitedTimeOfferTypes.Reverse().ToList();
        priorityPopupQueue = latestFirst.ConvertAll(type => OfferPopup(type, onlyIfUnseen: true));
        var bundles = bundleItemPopups.Select(bundle => BundlePopup(bundle.Key, bundle.Value)).OfType<PopupInfo>();
        var offers = latestFirst.Select(type => OfferPopup(type, onlyIfUnseen: false));
        popupQueue = [.. bundles.Concat(offers).OrderByDescending(popup => popup.priority)];
        queueOrderIndices = PriorQueueOrder() ?? [.. Enumerable.Range(0, popupQueue.Count)];
    }

    static PopupInfo OfferPopup(LimitedTimeOfferType type, bool onlyIfUnseen)
    {
        bool MayShow() => !Offers.HasOfferExpired(type) && Offers.CanShowLimitedTimeOffer(type)
            && !(onlyIfUnseen && Offers.HasSeenLimitedTimeOffer(type));

        void Begin()
        {
            if (!Offers.HasStartedLimitedTimeOffer(type)) Offers.StartLTO(type);
            if (!Offers.HasSeenLimitedTimeOffer(type)) Offers.OnLimitedTimeOfferShown(type);
        }

        return new(UIPopupIds.PopupLTOBundles, MayShow, Begin, RunningOfferPriority);
    }

    static PopupInfo? BundlePopup(string itemId, PanelID popup)
    {
        if (ServerService.GetCatalogItem(itemId, includeAbVariants: true) is not { } item) return null;
        bool MayShow() =>
            !ServerService.User.OwnsItem(itemId, includeABVariants: true) && item.IsViewable() && item.ShouldShowItemInPopup();
        return new(popup, MayShow, null, item.GetPopupQueuePriority(out float priority) ? priority : 0);
    }

    /// <summary>The stored order, if it is from today and still has each popup exactly once.</summary>
    List<int>? PriorQueueOrder()
    {
        if (timeOfLastPopup.Day != Now.Day) return null;
        var order = Stored(PreviousQueueOrderSaveKey, "TryFetchPriorQueueOrder", JsonConvert.DeserializeObject<List<int>>);
        return order != null && order.Order().SequenceEqual(Enumerable.Range(0, popupQueue.Count)) ? order : null;
    }

    /// <summary>Unreadable values count as missing.</summary>
    static T? Stored<T>(string key, string asker, Func<string, T?> read)
    {
        if (!LocalSaveData.HasStringKey(key)) return default;
        try { return read(LocalSaveData.GetString(key)); }
        catch (Exception error) when (error is JsonException or ArgumentOutOfRangeException)
        {
            EngineLog.Error($"PopupQueueService.{asker} Error: {error.Message} "
                + $"The preference \"{key}\" counts as absent until the next popup writes it anew.");
            return default;
        }
    }

    async Task Open(PopupInfo popup)
    {
        var panel = Service.Get<UIPanelService>().GetPanel(popup.popupId).OrNull() ?? throw new InvalidOperationException(
            $"Panel {popup.popupId} is not of type {nameof(UIPanel_Popup)}, nor of type {nameof(UIPanel)}. "
            + "It has been destroyed: hide a panel that is to come again.");
        timeOfLastPopup = Now;
        LocalSaveData.SetString(TimeOfLastPopupSaveKey, JsonConvert.SerializeObject(timeOfLastPopup.Ticks));
        if (!LocalSaveData.Save())
            EngineLog.Error("PopupQueueService.CheckForQueuedPopup Error: The time of this popup isn't saved, so the next may come "
                + "too early after a restart. The error about the preferences says what is in the way.");
        popup.callbackWhenOpened?.Invoke();
        try { await panel.ShowPopupAsync(); }
        catch (OperationCanceledException) { }      // a more urgent popup took its place
    }
}
