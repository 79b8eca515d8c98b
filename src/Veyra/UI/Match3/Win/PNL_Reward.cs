using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Widgets;
using Veyra.Ads;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;
using Veyra.Progression;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.TaskSystem;
using Veyra.Utilities;
using static Veyra.Core.PrimaryFTUESectionId;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>
/// The level is won: its fee comes out of the till, and flies into the purses when claimed. A script decides what comes next. After
/// an endless level, the leaderboard comes first.
/// </summary>
public sealed class PNL_Reward : UIPanel_Validated
{
    const string ScreenName = "endLevelScreen";
    const float CountSeconds = 0.7f, DoublingSeconds = 1;

    /// <summary>A win's coins always come as a shower, however many there are.</summary>
    const int CashParticlesAmount = 100;

    /// <summary>Everything but the dimming. It is hidden while a level's extra reward is shown.</summary>
    [Authored] SceneObject stage = null!;

    [Authored] TillRoll till = null!;
    [Authored] UILocLabelBase levelLabel = null!;

    /// <summary>Each stands beside its picture.</summary>
    [Authored] Label rewardCoins = null!, rewardStars = null!, rewardCrowns = null!;
    [Authored] FlyoutParticles cashParticles = new(), starFlyoutParticles = new();

    [Authored] SceneObject doubleCoinsButton = null!;
    [Authored] EventStrip progressionEventContainer = null!;
    [Authored] RewardCascadeStrip cascade = null!;
    [Authored] RewardPiggyBank piggyBank = null!;

    [Authored] RewardLeaderboard endless = null!;
    [Authored] SceneObject nextLevelEndlessContainer = null!, backButton = null!;

    /// <summary>The highlighted versions of these buttons: home once the next scene is affordable, otherwise the next level.</summary>
    [Authored] SceneObject nextLevelButtonCTA = null!, backButtonCTA = null!;
    [Authored] UILocLabelBase[] continueLabels = [];

    readonly PressGuard guard = new();

    /// <summary>Cancelled when the panel closes.</summary>
    CancellationTokenSource showing = new();

    Tween counting;
    bool rewardDoubled, rewardTransitioning, claimed;

    public void UI_ClaimButtonClicked() => guard.Run(Claim);

    public void UI_DoubleMatch3Reward() => guard.Run(async () =>
    {
        if (claimed || !await LevelFlow.DoubleLastMatch3Reward()) return;
        rewardDoubled = true;
        doubleCoinsButton.SetActive(false);
        await CountCoins(LevelFlow.RewardedCoins, 2 * LevelFlow.RewardedCoins, DoublingSeconds).Wait(showing.Token);
        await Claim();
    });

    public void UI_NextLevel() => NextLevel().Forget();

    public void UI_Return()
    {
        if (!guard.IsBusy) Return().Forget();
    }

    public void UI_OpenPiggyBank()
    {
        if (!claimed) Panels.Show(UIPanelIds.PiggyBank);
    }

    public void UI_OpenProgressionEvent() => OpenEvent(ProgressionEventService.Progression);

    public void UI_OpenCascadeEvent() => OpenEvent(ProgressionEventService.Cascade);

    /// <summary>Whether this win reached a stop of the pass with a prize that the player may claim.</summary>
    public static bool HasNewSeasonPassRewards()
    {
        if (EventService.SeasonPassChestData is not { IsEventActive: true, EventSettings: not null } pass) return false;
        int after = LevelFlow.NewSeasonPassPoints, before = after - LevelFlow.RewardedSeasonPassPoints;
        var stops = pass.ProgressionEventTiers.Select(pass.PointsFor);
        if (pass.PremiumActivated)
        {
            var grandPrizes = Enumerable.Range(0, pass.UnlockedGrandPrizeTierCount).Select(pass.PointsForGrandPrize);
            stops = stops.Concat(pass.PremiumTiers.Select(pass.PointsFor)).Concat(grandPrizes);
        }
        return stops.Any(points => before < points && points <= after);
    }

    protected override void OnInit_Validated() => EventManager.Listen<UserDataUpdatedEvent>(() =>
    {
        if (Object.ActiveInHierarchy) progressionEventContainer.ShowProgressionEvent();
    }, this);

    protected override void OnTurnOn()
    {
        showing.Cancel();
        showing = new();
        rewardDoubled = rewardTransitioning = claimed = false;
        if (ServerService.Ready) Present(showing.Token).Forget();
    }

    protected override void OnTurnOff()
    {
        showing.Cancel();
        LevelFlow.Fee?.Dispose();
    }

    async Task Present(CancellationToken cancel)
    {
        int level = LevelFlow.CurrentLevelIndex;
        PrimaryFTUESectionId[] firstFees = [b_Match3LevelOneRewardScreen, b_Match3LevelTwoRewardScreen, b_ReturnMainMenuFTUEShown];
        if (level is >= 1 and <= 3) EventManager.Fire(this, new PrimaryFTUESectionEvent(firstFees[level - 1]));
        Print(level);
        if (!IsEndless) await ShowSpecialRewards(level, cancel);

        stage.SetActive(true);
        PNL_Currency.ToggleVisibleCurrencies(new() { Coins = true, CoinTokens = true, Stars = LevelFlow.RewardedStars != 0 });
        piggyBank.Show(nextLevel: level + 1);
        EmbeddedScriptService.TriggerSignpost(EmbeddedScriptSignpost.OnEnterMatch3EOR);
        _ = CountCoins(0, LevelFlow.RewardedCoins, CountSeconds).WithDelay(0.3f);
        await till.Feed(cancel);
        if (!claimed) await cascade.Play();
    }

    /// <summary>Fills in the roll while it is still in the till. Reads all data of the level now, as it is about to be unloaded.</summary>
    void Print(int level)
    {
        int number = IsEndless ? Endless.CurrentLevelIndex : level;
        levelLabel.Set(PNL_PreGame.NameLevel(number));
        foreach (var label in continueLabels) label.Set(PNL_PreGame.NameLevel(number + 1));
        ShowAmount(rewardCoins, LevelFlow.RewardedCoins);
        ShowAmount(rewardStars, LevelFlow.RewardedStars);
        ShowAmount(rewardCrowns, LevelFlow.RewardedCrowns);
        doubleCoinsButton.SetActive(!IsEndless && EmbeddedScriptService.ExecuteCustom<bool>("ShowMatch3RewardDoubler"));
        progressionEventContainer.ShowProgressionEvent();
        cascade.Prepare();
        till.Reset();
        piggyBank.Object.SetActive(false);
        endless.Object.SetActive(false);
        nextLevelEndlessContainer.SetActive(false);
    }

    /// <summary>Some levels pay extra rewards, which the story's reward panel shows before the fee.</summary>
    async Task ShowSpecialRewards(int level, CancellationToken cancel)
    {
        var progression = Service.Get<IProgressionSystemService>().ProgressionSystem;
        List<Reward> rewards = [.. progression.FetchMatch3LevelRewards(level, true), .. LevelSaves.PresentOf(level)];
        if (rewards.Count == 0) return;
        stage.SetActive(false);
        EventManager.Fire(this, new ShowRewards { rewards = rewards });
        await Panels.WaitPanelDisabled(UIPanelIds.TaskCompletedRewards, cancel);
        cancel.ThrowIfCancellationRequested();
        Panels.Show(UIPanelIds.Currency);
    }

    async Task Claim()
    {
        if (claimed) return;
        claimed = true;
        var cancel = showing.Token;
        counting.Complete();
        cascade.Finish();
        await Wait.NextFrame(cancel);

        var fee = LevelFlow.Fee!;
        await Task.WhenAll(
            Fly(cashParticles, rewardCoins, Currency.CoinsCode, (rewardDoubled ? 2 : 1) * LevelFlow.RewardedCoins, "Cash_Tick",
                CashParticlesAmount),
            Fly(starFlyoutParticles, rewardStars, Currency.StarsCode, LevelFlow.RewardedStars, "UI_Star_Receive"),
            cascade.FlyPrizes(fee, cancel));
        cancel.ThrowIfCancellationRequested();
        await till.TearOff(cancel);
        if (IsEndless)
        {
            if (!await WaitForSave())
            {
                await Leave(goesOn: false);
                return;
            }
            piggyBank.Object.SetActive(false);
            await endless.RunLeaderboardAnimation(LevelFlow.NewCrowns - LevelFlow.RewardedCrowns, LevelFlow.NewCrowns, cancel);
            nextLevelEndlessContainer.SetActive(true);
            bool mayGoHome = EmbeddedScriptService.ExecuteCustom<bool>("IsMatch3EORPastFTUEPhase");
            backButton.SetActive(mayGoHome);
            backButtonCTA.SetActive(mayGoHome && UI_StoryButton.IsReady);
            nextLevelButtonCTA.SetActive(!UI_StoryButton.IsReady);
        }
        EmbeddedScriptService.TriggerSignpost(EmbeddedScriptSignpost.OnEnterMatch3EORClaimed);
        if (!IsEndless) await NextLevel();

        Task Fly(FlyoutParticles flyout, Label from, string currency, int amount, string sound, int? pieces = null)
        {
            flyout.StartTarget = from.Transform.Parent!.GetChild(0);
            var flight = MoneyFlight.Fly(fee, flyout, currency, amount, cancel, count: pieces);
            flyout.OnParticlesDestroyed += (_, _) => EventManager.Fire(sound, this);
            return flight;
        }
    }

    async Task NextLevel()
    {
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = "tapAnywhereToPlay" });
        if (LevelFlow.CurrentLevelIndex == VeyraServerSettings.Settings.MaxMatch3Level || HasNewSeasonPassRewards()) await Return();
        else await Leave(goesOn: true);
    }

    Task Return()
    {
        var decorations = Service.Get<TaskSystemService>().GetAllTasksForChapter(0, Narrative.NarrativeMode.CustomisationNarrative);
        EventManager.Fire(this, new UIButtonClickedExtraEvent
        {
            ScreenName = ScreenName,
            ButtonId = "goHomeScreen",
            AvailableDecoTasks = decorations.Count(task => !task.CheckIfHasBeenCompleted() && task.CurrencyCost <= Player.ReputationRank),
            CurrentMatch3Level = StoryLevel,
        });
        return Leave(goesOn: false);
    }

    /// <summary>Whatever comes next reads the record, so the win must be saved first. If that fails, the player goes home.</summary>
    async Task Leave(bool goesOn)
    {
        SetInteractable(false);
        if (rewardTransitioning) return;
        rewardTransitioning = true;
        try { await ShowInterstitalAdIfRequired(); }
        catch (Exception error) { EngineLog.Exception(error, this); }
        if (await WaitForSave() && goesOn) EmbeddedScriptService.TriggerSignpost(EmbeddedScriptSignpost.Match3EORNextLevel);
        else await FSM_Match3.GoHome();
    }

    /// <returns>False if the win couldn't be saved; the player has been told then.</returns>
    static async Task<bool> WaitForSave()
    {
        var save = LevelFlow.WaitMatch3ResultsSaved();
        if (save.IsCompletedSuccessfully) return true;
        if ((await AsyncCall.Try(save, showErrorPopupOnFail: false, rethrowException: false)).Successful) return true;
        await Panels.GetPopup(UIPopupIds.PopupError)
            .SetTitle(FailureTexts.ErrorTitle).SetBodyText("Level_SaveFailed").ShowPopupOnTopAsync();
        return false;
    }

    static async Task ShowInterstitalAdIfRequired()
    {
        var ads = Service.Get<IVeyraAdsService>();
        if (!Lessons.FTUEActive && ads.InterstitialAdAvailable(AdPlacement.Match3EORInterstitial))
            await ads.ShowInterstitialAd(AdPlacement.Match3EORInterstitial);
    }

    void OpenEvent(string group)
    {
        if (claimed) return;
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = "eventProgressButton" });
        EventService.TryOpenEventPopup(group, "EventWidgetPressed", "Match3Rewards").Forget();
    }

    Tween CountCoins(int from, int to, float seconds)
    {
        counting.Kill();
        rewardCoins.Text = Digits(from);
        return counting = Tween.To(() => from, Write, (float)to, seconds).WithOwner(this);

        void Write(float coins) => rewardCoins.Text = Digits((int)MathF.Round(coins));
    }

    static void ShowAmount(Label label, int amount)
    {
        label.Text = Digits(amount);
        label.Transform.Parent!.Object.SetActive(amount != 0);
    }

    static string Digits(int number) => number.ToString(CultureInfo.InvariantCulture);
}
