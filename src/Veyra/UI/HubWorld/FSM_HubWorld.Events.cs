using System.Globalization;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Server;
using static Veyra.LiveEvents.ProgressionEventService;

namespace Veyra.UI;

// The live events in the greeting: first those that have ended, then a new one, otherwise a reminder of one that is running.
public static partial class FSM_HubWorld
{
    const string ProgressionKind = ProgressionEventService.Progression;
    const string ReminderKey = "lastSeasonPassProgPopUpShownTime", StoredTimeFormat = "yyyyMMddHHmmsss";

    static readonly TimeSpan timeBetweenOpenings = TimeSpan.FromDays(2);
    static readonly TimeSpan remindsFrom = TimeSpan.FromHours(24), remindsUntil = TimeSpan.FromMinutes(5);

    /// <summary>If several events are new, or due to be shown again, only the first of them in this list opens.</summary>
    static readonly string[] eventsByPrecedence = [SeasonPass, Cascade, ProgressionKind];

    /// <summary>Unclaimed prizes open their event once, and not again until they have been claimed.</summary>
    static bool shownProgEventRewards;

    static ProgressionEventService LiveEvents => Service.Get<ProgressionEventService>();

    static bool IsScreenFree => !IsOpen(UIPanelIds.Settings) && !IsOpen(UIPanelIds.Store);

    static EventChestData Chest(string kind) => LiveEvents.ProgressionChestDatas[kind];

    static async Task ShowProgressionEvents(Arrival arrival)
    {
        await ShowEndedEvents(arrival);
        bool hasOpened = eventsByPrecedence.Any(kind => !Chest(kind).IsEventActive) && await StartProgressionEvent(arrival);
        if (!hasOpened && MayOpenEvent(arrival) && eventsByPrecedence.FirstOrDefault(IsDueAgain) is { } due)
        {
            await OpenEvent(arrival, due, "NewEventAutoOpen");
            hasOpened = true;
        }
        if (!hasOpened) await RemindOfSeasonsEnd(arrival);
        await arrival.WaitClosed(UIPopupIds.SeasonPassPurchaseSuccessful);
        await arrival.WaitClosed(UIPopupIds.PopupPurchaseSuccessful);

        static bool IsDueAgain(string kind) =>
            Chest(kind).IsEventActive && Clock.LocalNow - StoredTime(LastOpenedKey(kind)) >= timeBetweenOpenings;
    }

    static async Task ShowEndedEvents(Arrival arrival)
    {
        var chest = Chest(ProgressionKind);
        if (chest.UnclaimedRewardCount == 0) shownProgEventRewards = false;
        bool hasNewPrizes = chest.IsEventActive && chest.UnclaimedRewardCount > 0 && !shownProgEventRewards;
        if (hasNewPrizes || HasEnded(ProgressionKind) || chest.ShowPopupFlag)
        {
            (chest.ShowPopupFlag, shownProgEventRewards) = (false, true);
            await arrival.Then(LiveEvents.LoadCurrentEventStyles);
            if (MayOpenEvent(arrival)) await OpenEvent(arrival, ProgressionKind, "EventAutoOpen");
        }
        foreach (string kind in new[] { Cascade, SeasonPass })
            if (HasEnded(kind) && MayOpenEvent(arrival)) await OpenEvent(arrival, kind, "EventAutoOpen");

        static bool HasEnded(string kind) => Chest(kind) is { IsEventActive: true } and ({ ShouldEventEnd: true } or { IsEventOver: true });
    }

    /// <returns>Whether the server has started one, and the player has been shown it.</returns>
    static async Task<bool> StartProgressionEvent(Arrival arrival)
    {
        var idle = eventsByPrecedence.Where(kind => !Chest(kind).IsEventActive).ToList();
        await arrival.Then(() => LiveEvents.UpdateEvent());
        await arrival.Then(LiveEvents.LoadCurrentEventStyles);
        if (!IsScreenFree || LiveEvents.ProgressionEventPopupOpening || idle.Find(kind => Chest(kind).IsEventActive) is not { } started)
            return false;
        await OpenEvent(arrival, started, "NewEventAutoOpen", hasJustStarted: true);
        return true;
    }

    static async Task RemindOfSeasonsEnd(Arrival arrival)
    {
        var pass = Chest(SeasonPass);
        bool isLastDay = pass.IsEventActive && pass.EventRemainingTime > remindsUntil && pass.EventRemainingTime <= remindsFrom;
        if (!isLastDay || StoredTime(ReminderKey) >= pass.ProgressionEventEndTime - remindsFrom) return;
        arrival.Check();
        StoreTime(ReminderKey, ServerService.ServerTimeUTCNow);
        await arrival.Show(UIPopupIds.SeasonPass24hProgressReminder);
        await arrival.WaitClosed(UIPopupIds.SeasonPassEvent);
    }

    static bool MayOpenEvent(Arrival arrival) => !arrival.ShowedDailyRewards && IsScreenFree
        && !IsOpen(UIPopupIds.ProgressionEvent) && !IsOpen(UIPopupIds.CascadeEvent) && !IsOpen(UIPopupIds.SeasonPassEvent);

    static Task OpenEvent(Arrival arrival, string kind, string reason, bool hasJustStarted = false) => arrival.Then(() =>
    {
        StoreTime(LastOpenedKey(kind), Clock.LocalNow);
        return LiveEvents.TryOpenEventPopup(kind, reason, "Hub", hasJustStarted);
    });

    static string LastOpenedKey(string kind) => kind switch
    {
        SeasonPass => "lastSeasonPassPopUpShown",
        Cascade => "lastCascadePopUpShown",
        _ => "lastProgPopUpShown",
    };

    /// <summary>A time that is missing, unreadable or from a clock that was ahead counts as long ago.</summary>
    static DateTime StoredTime(string key) =>
        DateTime.TryParseExact(Preferences.GetText(key), StoredTimeFormat, CultureInfo.InvariantCulture, default, out var time)
            && time < Clock.LocalNow.AddDays(1)     // some are stored in server time, which may be hours off local time
            ? time
            : default;

    static void StoreTime(string key, DateTime time) =>
        Preferences.SetText(key, time.ToString(StoredTimeFormat, CultureInfo.InvariantCulture));
}
