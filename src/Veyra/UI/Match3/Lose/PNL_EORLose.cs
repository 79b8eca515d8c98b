using System.Globalization;
using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Server;
using Veyra.Utilities;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Out of moves: offers more of them. Giving up leads to a retry.</summary>
public sealed class PNL_EORLose : PNL_BaseM3LoseProgressPanel
{
    [Authored] PriceTag continueCost = null!;
    [Authored] Label continueTurnCount = null!;

    /// <summary>Optional, as the offer still stands when the time is up.</summary>
    [Authored] Label? timeRemaining;

    /// <summary>The template for each booster that comes with the continue.</summary>
    [Authored] UIContinueBoosterIcon continueBoosterIcon = null!;
    [Authored] GridLayoutGroup withBoosterContainer = null!;

    /// <summary>The icon's size for a single booster, and for several.</summary>
    [Authored] float largeBooster, smallBooster;

    [Authored] SceneObject seasonPassClaimContainer = null!;
    [Authored] UILocLabelBase seasonPassText = null!;

    readonly List<SceneObject> spawnedBoosters = [];

    /// <summary>On the unscaled clock.</summary>
    double openTime;
    int shownSeconds;
    bool isCovered;

    static bool HasPremium => EventService.SeasonPassChestData.PremiumActivated;

    public void UI_Continue() => guard.Run(async () =>
    {
        if (!FSM_Match3.IsIn("OutOfMoves")) return;
        if (LevelFlow.SpendableCredits < LevelFlow.GetCurrentContinueCosts().ContinueCost) Panels.Show(UIPanelIds.Store);
        else await LevelFlow.ContinueLevel(free: false, applyBoosters: true);
    });

    public void UI_Exit() => guard.Run(async () =>
    {
        if (TryShowConfirmation()) return;
        await ShowHeartLoss();
        if (FSM_Match3.IsIn("OutOfMoves")) FSM_Match3.FSM.ChangeState("RestartLevel");
    });

    /// <summary>Buying first class here makes the extra moves free.</summary>
    public void UI_SeasonPassOfferPressed() => guard.Run(async () =>
    {
        bool hadPremium = HasPremium;
        await OfferPass();
        if (HasPremium && !hadPremium && FSM_Match3.IsIn("OutOfMoves")) await LevelFlow.ContinueLevel(free: true, applyBoosters: false);
    });

    public void UI_ShowEndlessLeaderboard() => guard.Run(() => Panels.GetPanel(UIPopupIds.CompetitionEvent).ShowPopupOnTopAsync());

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        PNL_Currency.ToggleVisibleCurrencies(new() { CoinTokens = true, PlusIconsShowing = true });
        EventManager.Fire("Level_Alarm", this);
        var offer = LevelFlow.GetCurrentContinueCosts();
        continueCost.Show(Currency.CoinTokensCode, offer.ContinueCost);
        continueTurnCount.Text = $"+{offer.ExtraMoves}";
        ShowBoosters(offer.ContinueBoosters);
        seasonPassClaimContainer.SetActive(EventService.SeasonPassChestData.IsEventActive && !HasPremium);
        seasonPassText.SetSubstituteStrings(offer.ExtraMoves.ToString(CultureInfo.InvariantCulture));
        (openTime, shownSeconds, isCovered) = (Clock.UnscaledTime, -1, false);
        CountDown();
    }

    protected override void OnTurnOff() => Effects.TransitionLoseCharacterOffscreen(default).Forget();

    protected override void Update()
    {
        CountDown();
        MakeRoom();
    }

    void CountDown()
    {
        int seconds = (int)Math.Round(Math.Max(0, LevelSettings.TimeToPressContinue - (Clock.UnscaledTime - openTime)));
        if (timeRemaining == null || seconds == shownSeconds) return;
        shownSeconds = seconds;
        timeRemaining.Text = seconds.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>The character is drawn in front of all screens, so it is hidden while a lesson or another screen covers this one.</summary>
    void MakeRoom()
    {
        if (isCovered == (ModalPanel.Covers(Transform) || Lessons.FTUEActive) || !FSM_Match3.IsIn("OutOfMoves")) return;
        isCovered = !isCovered;
        if (isCovered) Effects.HideCharacter();
        else Effects.ShowLoseCharacter();
    }

    static async Task OfferPass()
    {
        // The popup that confirms the purchase may cancel this one.
        try { await Panels.GetPanel(UIPopupIds.SeasonPassIntroPurchase).ShowPopupOnTopAsync(); }
        catch (OperationCanceledException) { }
        await Panels.WaitPanelDisabled(UIPopupIds.SeasonPassPurchaseSuccessful);
    }

    void ShowBoosters(List<Match3ContinueCost.ContinueBooster> boosters)
    {
        spawnedBoosters.ForEach(Destroy);
        spawnedBoosters.Clear();
        withBoosterContainer.Object.SetActive(boosters.Count > 0);
        withBoosterContainer.CellSize = new(boosters.Count > 1 ? smallBooster : largeBooster);
        foreach (var booster in boosters)
        {
            var icon = continueBoosterIcon.Instantiate(withBoosterContainer.Object);
            icon.SetBooster(booster.Type, booster.Amount);
            icon.Object.SetActive(true);
            spawnedBoosters.Add(icon.Object);
        }
    }
}

/// <summary>A booster that comes with a continue.</summary>
public sealed class UIContinueBoosterIcon : BaseBehaviour
{
    [Authored] Image image = null!;
    [Authored] Label text = null!;

    public void SetBooster(BoosterType type, int amount) => (image.Sprite, text.Text) = (BoosterService.GetBoosterIcon(type), $"+{amount}");
}
