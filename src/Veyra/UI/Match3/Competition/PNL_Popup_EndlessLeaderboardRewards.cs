using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;
using Veyra.Utilities;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>
/// The leaderboard of the week's competition, with a button to the next endless level. Once the week is over, the player's prize
/// flies from it. Without a list, this class is the notice that a competition has begun.
/// </summary>
public sealed class PNL_Popup_EndlessLeaderboardRewards : UIPanel_Popup_Validated
{
    /// <summary>Lets the player see the board before the prize leaves it.</summary>
    const float SecondsBeforeFlyout = 0.5f;

    [Authored] UIEndlessLeaderboard? leaderboard;
    [Authored] UI_TimerDisplay eventEndTimer = null!;
    [Authored] SceneObject? letsGoButton, tapToContinueContainer;
    [Authored] FlyoutParticles rewardFlyout = new();
    [Authored] Sprite? tokenSprite;

    /// <summary>Only with debug tools.</summary>
    [Authored] SceneObject? debugControls;
    [Authored] InputField? medalsInput;

    readonly PressGuard guard = new();
    CancellationTokenSource showing = new();
    bool reloadHubAfterClose, isFirstPlaceReward;

    bool IsIntro => PanelId == UIPopupIds.CompetitionEventIntro;

    public void UI_PlayEndlessMode()
    {
        UI_ClosePopup_Confirm();
        if (IsIntro)
        {
            Panels.GetPanel(UIPopupIds.CompetitionEvent).ShowPopup(_clearQueue: true);
            return;
        }
        if (!Endless.IsInCompetition) throw new InvalidOperationException("Cannot play endless mode while not in a competition!");
        Endless.StartedEndlessMode = true;
        if (Player.CoreData.Lives.HasLives) EventManager.Fire(this, new StartNextLevel());
        else EventManager.Fire(this, new OutOfLives());
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = "leader_board", ButtonId = "play_endless_mode" });
    }

    public void UI_Info() => Panels.Show(UIPopupIds.CompetitionEventHow);

    public void UI_Close() => guard.IfIdle(UI_ClosePopup_Cancel);

    public void UI_SetMedals() => Debug(() =>
    {
        Player.CoreData.CompetitionPoints = int.Parse(medalsInput!.Value, CultureInfo.InvariantCulture);
        return Player.SaveCoreDataAsync("Set competition medals");
    });

    public void UI_DebugAddBots() => Debug(() => Player.RunGenericUpdateServerScript("Entity-CompetitionModeAddBot", new()
    {
        ["botScore"] = new[] { Chance.Range(50, 1000), Chance.Range(50, 1000) },
        ["maxMatch3Level"] = VeyraServerSettings.Settings.MaxMatch3Level,
    }));

    public void UI_EndEvent() => Debug(() => Player.RunGenericUpdateServerScript("Entity-CompetitionModeEndEvent"));

    /// <summary>Shows the board of a competition whose prize was just claimed. Completes once the prize has arrived.</summary>
    public Task ShowWithRewardFlyout(MoneyOnItsWay money, bool firstPlaceReward) => guard.RunAsync(async () =>
    {
        isFirstPlaceReward = firstPlaceReward;
        ShowPopupOnTop();
        await Panels.WaitPanelActive(PanelId);
        await Wait.Seconds(SecondsBeforeFlyout);
        await PlayRewardFlyout(money);
        reloadHubAfterClose = !isFirstPlaceReward;      // the winner is congratulated first
        if (isFirstPlaceReward) UI_ClosePopup_Confirm();
    });

    public async Task SetupUI(bool forceUseCache, bool playAnimation, CancellationToken cancel = default)
    {
        bool isOver = Endless.IsEventOver;
        letsGoButton.OrNull()?.SetActive(!isOver);
        tapToContinueContainer.OrNull()?.SetActive(isOver && !isFirstPlaceReward);
        debugControls.OrNull()?.SetActive(DebugTools.AreAllowed && !isOver);
        medalsInput.OrNull()?.SetWithoutNotify(Endless.CompetitionScore.ToString(CultureInfo.InvariantCulture));
        eventEndTimer.Object.SetActive(!isOver);
        eventEndTimer.SetEndTime(Endless.CompetitionEndTime);
        if (leaderboard == null) return;
        await leaderboard.Initialise(forceUseCache, cancel);
        if (playAnimation) await leaderboard.PlayRankAnimation(cancel);
    }

    protected override void OnInit_Validated() => EventManager.Listen<StoreMenuOpenedEvent>(UI_ClosePopup_Confirm, this);

    protected override void OnTurnOn()
    {
        showing.Cancel();
        showing = new();
        reloadHubAfterClose = false;
        if (Endless is { IsInCompetition: true, IsEventOver: true })
        {
            UI_ClosePopup_Confirm();
            Panels.GetPanel(UIPopupIds.CompetitionEventEnded).ShowPopupOnTop();
            return;
        }
        PNL_Currency.Borrow(this, new() { CoinTokens = true, Medals = true });
        SetupUI(forceUseCache: !Endless.IsInCompetition, playAnimation: true, showing.Token).Forget();
    }

    protected override void OnTurnOff()
    {
        showing.Cancel();
        isFirstPlaceReward = false;
        UIStateTracker.SetLockedUIState("Hub", false);
        if (reloadHubAfterClose) TryReloadHub();
        reloadHubAfterClose = false;
    }

    /// <summary>Enters the main menu again, which lets the player join the next competition.</summary>
    internal static void TryReloadHub()
    {
        if (GameFSM.FSM.IsInState("HubWorld")) FSM_HubWorld.FSM.ChangeState("MainMenu");
        else if (FSM_Match3.IsIn("PreGame")) FSM_Match3.GoHome().Forget();     // otherwise the level's medal would count towards no week
    }

    Task PlayRewardFlyout(MoneyOnItsWay money)
    {
        if (leaderboard == null || Endless.PlayerRank < 0) return Task.CompletedTask;
        if (Endless.GetRewardFromRank(Endless.PlayerRank) is not { Length: > 0 } bundleId) return Task.CompletedTask;
        var prize = ServerService.GetCatalogItemForce(bundleId);
        if (prize is { BundleItems: [], BundleCurrencies: [] })
        {
            EngineLog.Error($"Reward bundle not supported - failed to find currency or item in bundle: {bundleId}. "
                + "Give it something in the catalogue, or the rank another prize.", this);
            return Task.CompletedTask;
        }
        bool paysCredits = prize is { BundleItems: [], BundleCurrencies: [{ Id: Currency.CoinTokensCode }, ..] };
        rewardFlyout.SetSprite(paysCredits ? tokenSprite : leaderboard.PlayerCard.PlayerRewardSprite);
        rewardFlyout.StartTarget = leaderboard.PlayerCard.PlayerRewardLocation;
        if (paysCredits)
            return MoneyFlight.Fly(money, rewardFlyout, Currency.CoinTokensCode, money[Currency.CoinTokensCode], showing.Token);
        (rewardFlyout.EndTarget, rewardFlyout.OnParticlesDestroyed) = (letsGoButton!.Transform, null);
        return rewardFlyout.SpawnFlyoutParticles(1, cancellationToken: showing.Token);
    }

    void Debug(Func<Task> change) => guard.Run(async () =>
    {
        await AsyncCall.Try(change());
        await Endless.RefreshLeaderboard(force: true);
        OnTurnOn();
    });
}

/// <summary>The week is over: claims the prize, then opens the leaderboard. The winner is congratulated afterwards.</summary>
public sealed class PNL_Popup_EndlessEventOver : UIPanel_Popup_Validated
{
    [Authored] SceneObject weekOver = null!, firstPlace = null!;
    [Authored] Label rewardLabel = null!;

    readonly PressGuard guard = new();
    Task claim = Task.CompletedTask;
    bool showingReward;
    MoneyOnItsWay? money;

    public void UI_ContinuePressed()
    {
        if (showingReward) UI_ClosePopup_Confirm();
        else guard.Run(HandOver);
    }

    protected override void OnTurnOn()
    {
        weekOver.SetActive(!showingReward);
        firstPlace.SetActive(showingReward);
        if (showingReward) return;

        money?.Dispose();
        money = new();
        claim = Claim();
    }

    protected override void OnTurnOff()
    {
        if (showingReward) PNL_Popup_EndlessLeaderboardRewards.TryReloadHub();
        showingReward = false;
        if (!guard.IsBusy) money?.Dispose();
    }

    static async Task Claim()
    {
        if (Endless is { IsInCompetition: true, IsEventOver: true }) await Endless.ClaimCompetitionRewards();
    }

    async Task HandOver()
    {
        var board = Panels.GetPanel<PNL_Popup_EndlessLeaderboardRewards>(UIPopupIds.CompetitionEvent);
        bool isFirst;
        try
        {
            try { await claim; }
            finally { UI_ClosePopup_Confirm(); }
            isFirst = Endless.PlayerRank == 0;
            await board.ShowWithRewardFlyout(money!, isFirst);
        }
        finally { money?.Dispose(); }
        if (!isFirst) return;

        var prize = ServerService.GetCatalogItem(Endless.GetRewardFromRank(0))
            ?? throw new InvalidOperationException("Unable to find first place reward catalogue item!");
        if (prize.BundleCurrencies is not [{ Id: Currency.CoinTokensCode } credits, ..])
            throw new InvalidOperationException("Cannot find credits currency in first place reward!");
        rewardLabel.Text = credits.Quantity.ToString(CultureInfo.InvariantCulture);
        showingReward = true;
        ShowPopup(_clearQueue: true);
    }
}
