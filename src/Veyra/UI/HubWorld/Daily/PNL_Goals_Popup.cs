using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.DailyGoals;
using Veyra.Events;
using Veyra.Server;
using Veyra.Tutorial;
using Goal = Veyra.Server.Goal;

namespace Veyra.UI;

/// <summary>
/// Today's goals, and the bar of prizes that their points fill. A claimed goal pays out on screen once the server has paid it.
/// </summary>
public sealed class PNL_Goals_Popup : UIPanel_Popup_Validated
{
    const float BarSeconds = 0.3f, SecondsBeforeNewBar = 1.5f;

    static readonly LocID pointsText = "Lives_Count";

    [Authored] UI_GoalEntry goalEntryTemplate = null!;
    [Authored] SceneObject resetContainer = null!, refreshButton = null!, completedAllGoals = null!;
    [Authored] UI_TimerDisplay resetTimer = null!;
    [Authored] ProgressBar goalPointsBar = null!;
    [Authored] UILocLabelBase pointsLabel = null!;
    [Authored] UI_GoalRewardIcon[] rewardIcons = [];
    [Authored] FlyoutParticles cashParticles = new(), premiumParticles = new(), goalCurrencyParticles = new();

    readonly List<UI_GoalEntry> entries = [];
    readonly PressGuard guard = new();
    CancellationTokenSource? resetGoalsCancellationSource;

    /// <summary>Whether the player's record has changed since the bar was drawn.</summary>
    bool isStale;

    /// <summary>The bar stays full until the player has seen its prizes, even though the server has already started the next one.</summary>
    bool IsBarComplete => resetGoalsCancellationSource is { IsCancellationRequested: false };

    static GoalService Goals => Service.Get<GoalService>();
    static GoalSettings Settings => VeyraServerSettings.Settings.GoalSettings;
    static GoalData Data => ServerService.User.Goals;

    public void UI_CloseClicked() => guard.Run(async () =>
    {
        try { await SettleUp(); }
        finally { UI_ClosePopup_Cancel(); }
    });

    public void UI_ShowRefreshButton() => ShowRefreshButton(true);

    public void UI_RefreshGoals() => guard.Run(async () =>
    {
        await AsyncCall.TrySaveProgress(Goals.ClaimPendingGoals);
        await BeginDay();
    });

    public void UI_DebugRefreshGoals()
    {
        if (!DebugTools.AreAllowed) return;
        Data.GoalDate = default;
        UI_RefreshGoals();
    }

    internal void Claim(UI_GoalEntry entry) => guard.Run(() => OnClaimGoalButtonClicked(entry));

    internal void GoTo(Goal goal) => guard.Run(async () =>
    {
        await SettleUp();
        goal.GoalGenerator!.GoToGoal(goal);
    });

    protected override void OnInit_Validated() => EventManager.Listen<UserDataUpdatedEvent>(() => isStale = true, this);

    protected override void OnTurnOn()
    {
        BindPrizes();
        goalPointsBar.Show(Data.Points, Settings.MaxGoalPoints);
        DrawTotals();
        guard.Run(BeginDay);
        Teach();
    }

    protected override void OnTurnOff() => resetGoalsCancellationSource?.Cancel();

    protected override void Update()
    {
        if (isStale && !guard.IsBusy && !Goals.ClaimingGoals) DrawTotals();
    }

    /// <summary>The lesson starts with the home screen's button. A player who is already here skips that step.</summary>
    static void Teach()
    {
        var tutorial = Service.Get<FTUEService>();
        if (!tutorial.FTUEActive) tutorial.RunFTUE(FTUESectionId.Goals, false, true).Forget();
        if (tutorial.ActiveFTUE == FTUESectionId.Goals && tutorial.ActiveFTUESection?.ActiveStep is WaitClickButton_FTUEStep step)
            step.SkipStep();
    }

    async Task BeginDay()
    {
        ShowRefreshButton(false);
        resetTimer.SetEndTime(Goals.DailyGoalResetTime);
        await Goals.WaitClaimGoalsAsync();
        Goals.GenerateUserGoals();
        Goals.ClearInvalidGoals();
        Goals.SaveIfDirtyAsync(ensureSaveSuccessful: false).Forget();
        RebindGoals();
    }

    void ShowRefreshButton(bool isShown)
    {
        refreshButton.SetActive(isShown);
        resetContainer.SetActive(!isShown);
    }

    /// <summary>Claimable goals come first.</summary>
    void RebindGoals()
    {
        var open = Data.Goals.Where(goal => goal.GoalGenerator != null && !Goals.IsGoalPending(goal))
            .OrderByDescending(goal => goal.GoalGenerator!.GoalIsClaimable(goal)).ToList();
        entries.Fill(open.Count, goalEntryTemplate.Object, goalEntryTemplate.Transform.Parent!.Object);
        foreach (var (entry, goal) in entries.Zip(open)) entry.BindGoal(goal, this);
        completedAllGoals.SetActive(open is []);
    }

    void BindPrizes()
    {
        var ids = Data.GetGoalRewards();
        for (int i = 0; i < rewardIcons.Length; i++)
        {
            rewardIcons[i].Object.SetActive(i < ids.Count);
            if (i < ids.Count) rewardIcons[i].BindReward(ids[i], Data.PrizeUnlocked(i), Threshold(i), Settings.MaxGoalPoints);
        }
    }

    static int Threshold(int prize) => prize == Settings.Prizes.Count - 1 ? Settings.MaxGoalPoints : Settings.Prizes[prize].PointsToWin;

    void DrawTotals()
    {
        isStale = false;
        int full = Settings.MaxGoalPoints, points = IsBarComplete ? full : Math.Min(Data.Points, full);
        goalPointsBar.GrowTo(points, BarSeconds);
        pointsLabel.Set(pointsText, [$"{points}", $"{full}"]);
    }

    async Task OnClaimGoalButtonClicked(UI_GoalEntry entry)
    {
        var (goal, pays) = (entry.Goal, entry.Goal.GoalGenerator!.Settings);
        int points = Data.Points;
        Goals.SetPendingClaim(goal);
        try
        {
            using (var money = new MoneyOnItsWay())
            {
                string[] paid = [];
                await AsyncCall.TrySaveProgress(async () => paid = await Goals.ClaimPendingGoals());
                if (!IsActiveAndEnabled || !paid.Contains(goal.Id)) return;
                await Task.WhenAll(
                    MoneyFlight.Fly(money, From(cashParticles, entry.CashIcon), Currency.CoinsCode, pays.RewardCash, onEmit: Tick),
                    MoneyFlight.Fly(money, From(premiumParticles, entry.CreditIcon), Currency.CoinTokensCode, pays.RewardCredits,
                        onEmit: Tick),
                    From(goalCurrencyParticles, entry.PointsIcon).SpawnFlyoutParticles(pays.RewardGoalPoints, Tick));
            }
            await entry.ShrinkAway();
            await Reach(points, points + pays.RewardGoalPoints);
        }
        finally
        {
            Goals.GenerateUserGoals();
            RebindGoals();
            DrawTotals();
        }

        void Tick(int _) => EventManager.Fire(entry, new EORCashTickEvent());

        static FlyoutParticles From(FlyoutParticles flyout, Transform start)
        {
            flyout.StartTarget = start;
            return flyout;
        }
    }

    /// <summary>Lets the player open the chests just reached. Their prizes are already paid.</summary>
    async Task Reach(int before, int after)
    {
        var reached = Enumerable.Range(0, Settings.Prizes.Count).Where(i => before < Threshold(i) && Threshold(i) <= after).ToList();
        if (reached is []) return;
        if (IsBarComplete) await OpenReadyPrizes();
        await Wait.While(() => IsBarComplete);
        EventManager.Fire(this, new GoalRewardUnlockedEvent { RewardIndex = reached[0] });
        foreach (int prize in reached) rewardIcons.ElementAtOrDefault(prize)?.AllowRevealReward();
        if (after >= Settings.MaxGoalPoints) BeginNewBar(resetGoalsCancellationSource = new()).Forget();
    }

    async Task BeginNewBar(CancellationTokenSource source)
    {
        await Wait.Until(() => !Array.Exists(rewardIcons, icon => icon.ReadyToClaim), source.Token);
        await Wait.Seconds(SecondsBeforeNewBar, source.Token);
        resetGoalsCancellationSource = null;
        BindPrizes();
        isStale = true;
    }

    /// <summary>Before the player leaves: claims pending goals, and opens the chests that are ready.</summary>
    async Task SettleUp()
    {
        await AsyncCall.TrySaveProgress(Goals.ClaimPendingGoals);
        await OpenReadyPrizes();
    }

    async Task OpenReadyPrizes()
    {
        foreach (var icon in Array.FindAll(rewardIcons, icon => icon.ReadyToClaim))
        {
            icon.UI_RewardIconClicked();
            await Wait.NextFrame();
            await Wait.While(static () => FSM_HubWorld.IsOpen(UIPopupIds.PopupPurchaseSuccessful));
        }
    }
}
