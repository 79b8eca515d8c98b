using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.Services;
using Veyra.Store;

namespace Veyra.LiveEvents;

/// <summary>
/// The live events that the player takes part in: at most one of each kind, each with its chest. The server starts, counts, pays and ends
/// them; this service asks it to when the time has come, and keeps the chests that it returns.
/// </summary>
[DependsOn(typeof(ServerService))]
public sealed partial class ProgressionEventService
    : IProgressionEventService, ICascadeEvent, IServiceStandard, IRegisterEmbeddedScriptInterface
{
    /// <summary>The kinds, as settings and server name them.</summary>
    public const string Progression = "ProgressionEvent", Cascade = "CascadeEvent", SeasonPass = "SeasonPass";

    /// <param name="DataKey">The key of its chest in the player's data.</param>
    /// <param name="AnswerKey">The key of its chest in a cloud function's answer.</param>
    sealed record Kind(string Name, Type Chest, string DataKey, string AnswerKey, PanelID Popup, PanelID OverNotice);

    static readonly Kind[] kinds =
    [
        new(Progression, typeof(EventChestData), "ProgressionChests", "ProgressionEventUserData",
            UIPopupIds.ProgressionEvent, UIPopupIds.ProgressionEventOver),
        new(Cascade, typeof(CascadeChestData), "CascadeChests", "CascadeEventUserData",
            UIPopupIds.CascadeEvent, UIPopupIds.ProgressionEventOver),
        new(SeasonPass, typeof(SeasonPassChestData), "SeasonPassChests", "SeasonPassUserData",
            UIPopupIds.SeasonPassEvent, UIPopupIds.SeasonPassEventOver),
    ];

    /// <summary>By kind. A kind without an event has an empty chest.</summary>
    public Dictionary<string, EventChestData> ProgressionChestDatas { get; } =
        kinds.ToDictionary(kind => kind.Name, kind => Read(kind, null));

    public EventChestData ProgressionEventChestData => ProgressionChestDatas[Progression];
    public CascadeChestData CascadeEventChestData => (CascadeChestData)ProgressionChestDatas[Cascade];
    public SeasonPassChestData SeasonPassChestData => (SeasonPassChestData)ProgressionChestDatas[SeasonPass];

    public int CurrentCascadeCurrency => CascadeEventChestData.Points;

    /// <summary>True from when an event's popup is requested until it has closed.</summary>
    public bool ProgressionEventPopupOpening { get; private set; }

    /// <summary>The kind whose event ended last, for the notice that says so.</summary>
    public string LastEndedKind { get; private set; } = Progression;

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new EventEmbeddedScriptInterface(this)];

    ISeasonPassChestData IProgressionEventService.SeasonPassChestData => SeasonPassChestData;

    bool ICascadeEvent.IsEventActive => CascadeEventChestData.IsEventActive;

    static IUserDataInterface PlayerData => ServerService.Server.UserData;

    static IReadOnlyList<ProgressionEventSettings.ProgressionEvent> AllEvents =>
        VeyraServerSettings.Settings.ProgressionEventSettings.ProgressionEvents;

    static DateTime Now => ServerService.Server.ServerTimeUTCNow;

    public void InitEssentials()
    {
        LoadChests();
        foreach (var kind in kinds) User.CustomUpdaterCallbacks[kind.AnswerKey] = answer => TakeChest(kind, answer);
        ServerService.OnReFetch += () =>
        {
            LoadChests();
            return Task.CompletedTask;
        };
        Customisation.compileEventDecorations += AddEarnedDecorations;
    }

    public void InitFinal()
    {
        var store = Service.Get<IStoreService>();
        store.ProductClaims[PremiumPassProductId] = ClaimPremiumPass;
        store.OnPurchase += TellOfPremiumPass;
        Service.Get<PushNotificationService>().OnCreateNotifications += ScheduleReminders;
    }

    /// <summary>Asks the server to start the events that can start.</summary>
    /// <param name="forceRun">Asks even if none can, according to the settings.</param>
    /// <param name="tryEnd">A kind whose event is to end first, if it is over.</param>
    /// <returns>The bundles that were paid for the ended event's unclaimed tiers.</returns>
    public async Task<List<string>> UpdateEvent(bool forceRun = false, string? tryEnd = null)
    {
        List<string> paid = [];
        if (forceRun || tryEnd != null || AllEvents.Any(CouldStart))
            paid = (await CloudFunction.Run("Entity-UpdateEvents", new() { ["tryEnd"] = tryEnd }))["paid"]?.ToObject<List<string>>() ?? [];
        if (PremiumPassWaits) await ClaimPremiumPass();
        return paid;
    }

    /// <summary>Opens the popup of a kind's event, and waits until it has closed. An event that is over is ended instead.</summary>
    /// <param name="eventStarted">Whether the event has only just begun.</param>
    public async Task TryOpenEventPopup(string groupID, string openContext, string screenName, bool eventStarted = false)
    {
        var kind = KindOf(groupID);
        var popup = groupID == SeasonPass && eventStarted ? UIPopupIds.SeasonPassIntroPopup : kind.Popup;
        var panels = Service.Get<UIPanelService>();
        if (HasSomethingToShow(kind))
        {
            string eventID = ProgressionChestDatas[groupID].ProgressionEventID ?? "NONE";
            EventManager.Fire(this, new ProgressionEventOpened { eventID = eventID, screenName = screenName, openContext = openContext });
            ProgressionEventPopupOpening = true;
            try { await panels.GetPanel(popup).ShowPopupAsync(); }
            finally { ProgressionEventPopupOpening = false; }
        }
        else panels.Hide(popup);
        if (ProgressionChestDatas[groupID].IsEventActive && !HasSomethingToShow(kind)) await End(kind);
    }

    /// <summary>Each kind has one look, which comes with its screens, so there is nothing to load.</summary>
    public Task LoadCurrentEventStyles() => Task.CompletedTask;

    public Task DebugStartProgressionEvent() => DebugStart(Progression);

    public Task DebugStartCascadeEvent() => DebugStart(Cascade);

    public Task DebugStartSeasonPass() => DebugStart(SeasonPass);

    /// <summary>A pass's unclaimed rewards are paid when it ends; the other kinds let the player claim them.</summary>
    bool HasSomethingToShow(Kind kind) => ProgressionChestDatas[kind.Name] is var chest
        && (!chest.IsEventOver && !chest.ShouldEventEnd || kind.Name != SeasonPass && chest.UnclaimedRewardCount > 0);

    async Task End(Kind kind)
    {
        var (inventoryBefore, decorationsBefore) = (ServerService.User.Inventory, ProgressionChestDatas[kind.Name].EarnedDecorations);
        var paid = await UpdateEvent(tryEnd: kind.Name);
        if (paid.Count == 0) return;
        var decorations = ProgressionChestDatas[kind.Name].EarnedDecorations.Except(decorationsBefore).ToList();
        if (decorations.Count > 0) EventManager.Fire(this, new HubWorld.RefreshEnvironmentItems());
        LastEndedKind = kind.Name;
        await Service.Get<UIPanelService>().GetPanel(kind.OverNotice).ShowPopupAsync();
        var prizes = new ShowProgressionEventRewards { bundleCodes = paid, enviroItems = decorations, inventoryBefore = inventoryBefore };
        EventManager.Fire(this, prizes);
    }

    bool CouldStart(ProgressionEventSettings.ProgressionEvent e) =>
        ProgressionChestDatas.GetValueOrDefault(e.EventArchetypeGroup) is { IsEventActive: false } chest
        && chest.ProgressionEventCooldownTime <= Now
        && e is { AutoStartEvent: true, EventTimeWindowActive: true, EventMinimumRequirementsMet: true };

    /// <summary>Reminds the player of the last day of the pass and of the competition.</summary>
    void ScheduleReminders()
    {
        if (!SeasonPassChestData.IsEventOver)
            Remind("season_pass_ending", SeasonPassChestData.ProgressionEventEndTime, "PushNotification_PassEnding");
        if (Service.Get<EndlessModeService>() is { IsEventOver: false } competition)
            Remind("competition_ending", competition.CompetitionEndTime, "PushNotification_CompetitionEnding");

        static void Remind(string id, DateTime end, string text)
        {
            var lastDay = end.AddDays(-1);
            if (lastDay > Now)
                Service.Get<PushNotificationService>().ScheduleNotification(id, lastDay.ToLocalTime(), text, showAppIconBadge: false);
        }
    }

    void LoadChests()
    {
        foreach (var kind in kinds)
            ProgressionChestDatas[kind.Name] = Read(kind, ServerService.User.DownloadedUserData?.GetValueOrDefault(kind.DataKey));
    }

    void TakeChest(Kind kind, JToken answer)
    {
        var old = ProgressionChestDatas[kind.Name];
        var chest = ProgressionChestDatas[kind.Name] = Read(kind, answer);
        EventManager.Fire(this, new UserDataUpdatedEvent());
        PlayerData.UpdateDataCache(UserDataStorageType.LargeAndModerate, kind.DataKey, answer, "Cloudscript Update", true);

        // An event that repeats keeps its id, but not its end.
        if (old.ProgressionEventID == chest.ProgressionEventID && old.ProgressionEventEndTime == chest.ProgressionEventEndTime) return;
        var ended = new ProgressionEventEnded { eventID = old.ProgressionEventID!, claimedRewardCount = old.ProgressionEventCurrentClaim };
        if (old.IsEventActive) EventManager.Fire(this, ended);
        if (chest.IsEventActive) EventManager.Fire(this, new ProgressionEventStarted { eventID = chest.ProgressionEventID! });
    }

    static Kind KindOf(string groupID) =>
        Array.Find(kinds, kind => kind.Name == groupID) ?? throw new ArgumentOutOfRangeException(nameof(groupID), groupID, null);

    static EventChestData Read(Kind kind, JToken? json) => (EventChestData)(json as JObject ?? []).ToObject(kind.Chest)!;

    /// <summary>If two share a place, the later one is shown, so the pass's come last.</summary>
    void AddEarnedDecorations(List<ProgressionEventSettings.EventDecoration> decorations)
    {
        foreach (var chest in ProgressionChestDatas.Values) decorations.AddRange(chest.EarnedDecorations);
    }

    /// <summary>Starts a kind's first event now, whatever its schedule says. The server accepts a chest only from a developer.</summary>
    async Task DebugStart(string group)
    {
        var kind = KindOf(group);
        var settings = AllEvents.First(one => one.EventArchetypeGroup == group);
        var chest = Read(kind, null);
        chest.ProgressionEventID = settings.EventID;
        chest.ProgressionEventEndTime = settings.EventDuration > 0 ? Now.AddSeconds(settings.EventDuration) : Now.AddDays(1);
        chest.EarnedDecorations = ProgressionChestDatas[group].EarnedDecorations;
        var json = JObject.FromObject(chest);
        await AsyncCall.Try(PlayerData.SaveAsync(kind.DataKey, json, UserDataStorageType.LargeAndModerate, $"Debug start {group}"));
        TakeChest(kind, json);
    }
}

/// <summary>What scripts can find out about the live events, as <c>api.progressionEvents</c>.</summary>
public sealed class EventEmbeddedScriptInterface(ProgressionEventService events) : IEmbeddedScriptInterface
{
    public string InterfaceName => "progressionEvents";

    public bool HasUnclaimedRewards => events.ProgressionChestDatas.Values.Any(chest => chest.UnclaimedRewardCount > 0);
}
