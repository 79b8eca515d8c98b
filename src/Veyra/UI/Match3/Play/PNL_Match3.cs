using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Tweening;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>The columns beside the board during a level: the goals on the left, what the player has on the right.</summary>
public sealed class PNL_Match3 : PNL_BaseMatch3Panel
{
    /// <summary>The dial starts to warn when this many moves are left.</summary>
    const int FewMoves = 5;

    /// <summary>The first levels have no exit button.</summary>
    const int LastLevelWithoutExit = 3;

    [Authored] LevelColumns columns = null!;
    [Authored] UIMatch3Callout callout = null!;
    [Authored] UIMatch3Currency currency = null!;
    [Authored] UIGoalList? goalList;
    [Authored] CascadeGemCounter cascadeCounter = null!;
    [Authored] UILocLabelBase levelIndex = null!;
    [Authored] Label turnsRemaining = null!;
    [Authored] TweenAnimator turnsTweener = null!;

    [Authored] SceneObject? heel, spiralBomb, wildcard;
    [Authored] CanvasGroup boostersCanvasGroup = null!;
    [Authored] List<UI_M3_Play_BoosterBtn> boosterButtons = [];

    [Authored] SceneObject? backButton, skipButton;
    [Authored] LevelSettingsCard settingsContainer = null!;

    /// <summary>Shown during play, and during the bonus instead.</summary>
    [Authored] List<SceneObject> duringPlay = [], duringBonus = [];

    BoardController? boardController;
    int? previousTurnsRemaining;
    bool match3TapControlScheemOnOpen;

    public void UI_Exit()
    {
        if (Lessons.ActiveFTUE == Lessons.GetLevelFTUESectionId(StoryLevel)) Lessons.CancelFTUE(true, true);
        if (FSM_Match3.IsIn("PlayLevel")) FSM_Match3.FSM.ChangeState("CheckExitLevel");
    }

    public void UI_Skip() => LevelFlow.SkipEOR();

    /// <summary>The bonus is over, so there is nothing left to skip.</summary>
    public void ShowLevelResult(Match3GameState state) => skipButton.OrNull()?.SetActive(false);

    public void UI_Settings() => settingsContainer.Object.SetActive(!settingsContainer.Object.ActiveSelf);

    public void ToggleCloseButtonEnabled(bool enabled) => Require(backButton, nameof(backButton)).SetActive(enabled);

    public void ToggleBoosterButtonsInteractable(bool interactable) => boostersCanvasGroup.Interactable = interactable;

    public void RefreshBoostersCount() => boosterButtons.ForEach(button => button.RefreshCountLabel());

    protected override void OnInit_Validated()
    {
        BoosterService.GetBoosterArchetype<Heel_BoosterArchetype>().SetHeel(Require(heel, nameof(heel)));
        BoosterService.GetBoosterArchetype<SpiralBomb_BoosterArchetype>().SetSprialBomb(Require(spiralBomb, nameof(spiralBomb)));
        BoosterService.GetBoosterArchetype<Wildcard_BoosterArchetype>().SetWildcard(Require(wildcard, nameof(wildcard)));
        Service.Get<BoosterStageService>().SetBoosterPanel(wildcard!);      // paint flies from its pot
        callout.Init(hookEOR: true);
        EventManager.Listen<M3_Play_BoosterBoardTapEvent>(TipPot, this);
        EventManager.Listen<M3_Play_BoosterAppliedEvent>(RefreshBoostersCount, this);
        EventManager.Listen<M3_Play_BoosterConsumedEvent>(RefreshBoostersCount, this);
        EventManager.Listen<BoosterPurchasedEvent>(RefreshBoostersCount, this);
        EventManager.Listen<EORStartedEvent>(() =>
        {
            ShowPhase(isBonus: true);
            currency.Show();
        }, this);
        EventManager.Listen<BoardAtRestEvent>(PraiseMove, this);
    }

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        boardController = LevelFlow.BoardController ?? throw new InvalidOperationException("BoardController is null on Match3Service");
        LevelFlow.SetGoalUI(goalList.Required(this));
        LevelFlow.SetCurrencyUI(currency);
        match3TapControlScheemOnOpen = Player.SecondaryData.Match3TapControlScheme;
        ShowPhase(isBonus: false);
        ToggleCloseButtonEnabled(StoryLevel > LastLevelWithoutExit);
        ToggleBoosterButtonsInteractable(true);
        RefreshBoostersCount();
        callout.ResetCallout();
        currency.ResetUI();
        levelIndex.Set(PNL_PreGame.NameLevel(LevelNumber));
        goalList!.BindGoals(false);
        cascadeCounter.Show();
        columns.PlaceColumns();
        previousTurnsRemaining = null;
        UpdateUI();
    }

    protected override void OnTurnOff()
    {
        settingsContainer.Object.SetActive(false);
        if (Player.SecondaryData.Match3TapControlScheme == match3TapControlScheemOnOpen) return;
        LevelFlow.SaveAfterResults(() => AsyncCall.TrySaveProgress(
            () => Player.SaveCoreDataAsync("Save Match3 Control Scheme settings"),
            AsyncCall.LoadingScreenType.None, allowCancel: true, rethrowException: false)).Forget();
    }

    protected override void Update() => UpdateUI();

    SceneObject Require(SceneObject? part, string field) =>
        part.OrNull() ?? throw new InvalidOperationException($"{field} not set on {Name}");

    void ShowPhase(bool isBonus)
    {
        foreach (var part in duringPlay) part.SetActive(!isBonus);
        foreach (var part in duringBonus) part.SetActive(isBonus);
        settingsContainer.Object.SetActive(false);
    }

    void UpdateUI()
    {
        if (boardController is null || boardController.TurnsRemaining == previousTurnsRemaining) return;
        int turns = boardController.TurnsRemaining;
        previousTurnsRemaining = turns;
        turnsRemaining.Text = turns == int.MaxValue ? "∞" : Math.Max(0, turns).ToString(CultureInfo.InvariantCulture);
        bool areFew = turns <= FewMoves && !boardController.BoardState.EORActive;
        if (areFew && turnsTweener.IsAnimating) return;
        turnsTweener.Stop();
        turnsTweener.Reset();
        if (areFew) turnsTweener.Play();
    }

    /// <summary>The pot stays where it is and pours; its booster puts it back to rest.</summary>
    void TipPot(object sender, M3_Play_BoosterBoardTapEvent tap)
    {
        if (tap.BoosterType == BoosterType.Wildcard) wildcard!.GetComponentInChildren<Animator>()?.SetBool("ready", true);
    }

    void PraiseMove()
    {
        if (LevelFlow.BoardController is { BoardState.EORActive: false } controller)
            callout.ComboAchieved(controller.CurrentCombo).Forget();
    }
}
