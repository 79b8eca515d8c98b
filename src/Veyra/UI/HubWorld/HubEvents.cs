using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Server;
using Veyra.Tutorial;
using static Veyra.LiveEvents.ProgressionEventService;

namespace Veyra.UI;

/// <summary>The live events on the home screen, with a card for each running event.</summary>
public sealed class HubEvents : Component
{
    const string ReminderTierKey = "seasonPassPReminderM3";
    const int ArrowMilliseconds = 7000;
    const float PointsSeconds = 1.6f, PointsRise = 60;

    [Authored] HubEventCard progression = null!, cascade = null!, seasonPass = null!;
    [Authored] Image cascadeButtonGemImage = null!;
    [Authored] GemImageSettings gemImageSettings = null!;
    [Authored] Label seasonPassEarnedLabel = null!;

    /// <summary>Points at a new pass for a while.</summary>
    [Authored] SceneObject seasonPassFtueArrow = null!;

    /// <summary>The points last shown to the player; null before the first time.</summary>
    int? lastSeasonPassAmount;

    bool isArrowTimed;

    static ProgressionEventService Events => Service.Get<ProgressionEventService>();
    static bool KnowsSeasonPass => Service.Get<IFTUEService>().HasCompletedFTUE(FTUESectionId.SeasonPass_1);

    public void Refresh()
    {
        progression.Show(Events.ProgressionEventChestData);
        seasonPass.Show(Events.SeasonPassChestData);
        var exhibits = Events.CascadeEventChestData;
        cascade.Show(exhibits, countsPrizes: false);
        if (cascade.Object.ActiveSelf)
            cascadeButtonGemImage.Sprite = gemImageSettings.GetGemSprite(exhibits.GetCascadeEventTileType(exhibits.CurrentEventTierNumber));
        seasonPassFtueArrow.SetActive(seasonPass.Object.ActiveSelf && !KnowsSeasonPass);
        if (seasonPassFtueArrow.ActiveSelf && !isArrowTimed) ShowSeasonPassFTUE().Forget();
    }

    /// <summary>Shows the points won since the last time, rising from the pass.</summary>
    public void ShowNewSeasonPoints()
    {
        int points = ServerService.User.CoreData.SeasonPassPoints, before = lastSeasonPassAmount ?? points;
        lastSeasonPassAmount = points;
        int won = points < before ? points : points - before;         // fewer than before means a new season
        if (won > 0 && Events.SeasonPassChestData.IsEventActive) RaisePoints(won).Forget();
    }

    public void UI_ProgressionEventButtonClicked() => Open(ProgressionEventService.Progression, "home_eventButton");

    public void UI_CascadeEventButtonClicked() => Open(Cascade, "home_cascadeButton");

    public void UI_SeasonPassEventButtonClicked()
    {
        Open(SeasonPass, "home_seasonPassButton");
        EndSeasonPassFtue().Forget();
    }

    public void UI_ProgressEventEnded() => OpenEnded(ProgressionEventService.Progression, UIPopupIds.ProgressionEvent).Forget();

    public void UI_SeasonPassEventEnded() =>
        OpenEnded(SeasonPass, UIPopupIds.SeasonPassEvent, UIPopupIds.SeasonPassEventOver).Forget();

    protected override void Awake() => ServerService.OnReFetch += ForgetPoints;

    protected override void OnDestroy() => ServerService.OnReFetch -= ForgetPoints;

    static void Open(string kind, string buttonId)
    {
        PNL_Hub.Clicked(buttonId);
        Events.TryOpenEventPopup(kind, "EventWidgetPressed", "Hub").Forget();
    }

    /// <param name="ownPopups">If one of these is open, it tells the player itself.</param>
    static async Task OpenEnded(string kind, params PanelID[] ownPopups)
    {
        await FSM_HubWorld.MainMenuEntry;
        bool isBusy = ownPopups.Append(UIPanelIds.Settings).Append(UIPanelIds.Store).Any(FSM_HubWorld.IsOpen);
        if (FSM_HubWorld.InMainMenu && !isBusy && Events.ProgressionChestDatas[kind].IsEventActive)
            await Events.TryOpenEventPopup(kind, "EventAutoOpen", "Hub");
    }

    /// <summary>Points of another account weren't won here.</summary>
    Task ForgetPoints()
    {
        lastSeasonPassAmount = ServerService.User.CoreData.SeasonPassPoints;
        return Task.CompletedTask;
    }

    async Task ShowSeasonPassFTUE()
    {
        isArrowTimed = true;
        try
        {
            await Wait.Until(static () => FSM_HubWorld.CompletelyInMainMenu, Lifetime);
            await Wait.Milliseconds(ArrowMilliseconds, Lifetime);
            await EndSeasonPassFtue();
        }
        finally { isArrowTimed = false; }
    }

    async Task EndSeasonPassFtue()
    {
        seasonPassFtueArrow.SetActive(false);
        if (KnowsSeasonPass) return;
        Service.Get<FTUEService>().MarkFTUELocallyCompleted(FTUESectionId.SeasonPass_1);
        await ServerService.User.SaveSecondaryDataAsync("season pass FTUE");
    }

    async Task RaisePoints(int won)
    {
        await Wait.While(static () => BackKey.IsHeldUp, Lifetime);
        seasonPassEarnedLabel.Text = $"+{won}";
        await Tween.To(() => 0f, Rise, 1f, PointsSeconds).WithEase(Ease.OutQuad).WithOwner(this);
        await Wait.While(static () => FSM_HubWorld.InMainMenu && !FSM_HubWorld.CompletelyInMainMenu, Lifetime);
        if (FSM_HubWorld.InMainMenu && !PNL_Hub.IsChangingState) TryShowSeasonPassPurchaseReminder();

        void Rise(float share)
        {
            seasonPassEarnedLabel.Object.SetActive(share < 1);
            seasonPassEarnedLabel.Object.Rect!.AnchoredPosition = new(0, PointsRise * share);
        }
    }

    /// <summary>Every few tiers, tells players without first class what it would have brought them.</summary>
    static void TryShowSeasonPassPurchaseReminder()
    {
        var pass = Events.SeasonPassChestData;
        if (pass is not { IsEventActive: true, PremiumActivated: false }) return;
        if (pass is not { EventSettings.PurchaseReminderTierCooldown: > 0 and var tiersBetween }) return;
        int tier = pass.CurrentEventTierNumber;
        if (tier < Preferences.GetInt(ReminderTierKey)) Preferences.SetInt(ReminderTierKey, tier - 1);
        if (tier - Preferences.GetInt(ReminderTierKey) < tiersBetween || pass.PotentialPremiumRewards <= 0) return;
        Preferences.SetInt(ReminderTierKey, tier);
        Service.Get<UIPanelService>().GetPanel(UIPopupIds.SeasonPassPurchaseReminder).ShowPopup();
    }
}

/// <summary>One running event: progress to the next prize, time left, and the number of prizes to claim.</summary>
public sealed class HubEventCard : Component
{
    [Authored] ProgressBar bar = null!;
    [Authored] UI_TimerDisplay timer = null!;
    [Authored] UI_Notifier notifier = null!;

    public void Show(EventChestData chest, bool countsPrizes = true)
    {
        Object.SetActive(chest.EventSettings != null && !chest.IsEventOver);
        if (!Object.ActiveSelf) return;
        var (from, to) = chest.CurrentStretch;
        int span = Math.Max(0, to - from);
        if (span == 0) (from, span) = (0, from);        // every prize is reached
        bar.Show(Math.Clamp(chest.Points - from, 0, span), span);
        timer.SetEndTime(chest.ProgressionEventEndTime);
        notifier.ShowCount(countsPrizes ? chest.UnclaimedRewardCount : 0);
    }
}
