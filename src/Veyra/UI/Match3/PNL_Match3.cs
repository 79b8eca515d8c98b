using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Tweening;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

// FSM_Match3 opens and closes the panels of a level. Their templates are in content/screens/match3, and call the
// operations that begin with "UI_".

/// <summary>What stands beside the board while a level is played: on the left what it asks, on the right what the player has.</summary>
public sealed partial class PNL_Match3 : UIPanel_Validated
{
    /// <summary>From so few moves on, the dial warns.</summary>
    const int FewMoves = 5;

    [Authored] UIMatch3Callout? callout;
    [Authored] UIMatch3Currency? currency;
    [Authored] UIGoalList? goalList;
    [Authored] UILocLabelTextMesh? levelIndex;
    [Authored] Label? turnsRemaining;
    [Authored] TweenAnimator? turnsTweener;

    BoardController? boardController;
    int? previousTurnsRemaining;

    static Match3Service Match3 => Service.Get<Match3Service>();

    public void UI_Exit()
    {
        if (FSM_Match3.FSM.IsInState("PlayLevel")) FSM_Match3.FSM.ChangeState("CheckExitLevel");
    }

    protected override void OnInit_Validated()
    {
        BindBoosters();
        ListenForShatter();
        callout.OrNull()?.Init(_hookEOR: true);
        EventManager.Listen<LevelStartedEvent>(OnMatch3LevelStarted, this);
        EventManager.Listen<EORTileSpawnedEvent>(UpdateUI, this);
        EventManager.Listen<EORStartedEvent>(() => currency.OrNull()?.Show(), this);
        EventManager.Listen<BoardAtRestEvent>(PraiseMove, this);
    }

    protected override void OnShowCalled()
    {
        var goals = goalList.Required(this);
        if (Match3.BoardController is not { } controller) return;
        Match3.SetGoalUI(goals);
        Match3.SetCurrencyUI(currency);
        Match3.SetBoosterPanel(wildcard!);      // paint flies from its pot
        ShowLevel(controller);
    }

    protected override void OnTurnOn()
    {
        callout.OrNull()?.ResetCallout();
        currency.OrNull()?.ResetUI(Match3.NewCoins);
    }

    protected override void Update()
    {
        UpdateUI();
        Aim();
    }

    void OnMatch3LevelStarted()
    {
        if (Match3.BoardController is not { } controller) throw new InvalidOperationException("BoardController is null on Match3Service");
        ShowLevel(controller);
        if (Object.ActiveInHierarchy) callout.OrNull()?.ShowLevelStart();
    }

    void ShowLevel(BoardController controller)
    {
        if (controller == boardController) return;
        boardController = controller;
        previousTurnsRemaining = null;
        turnsTweener.OrNull()?.Stop();
        levelIndex.OrNull()?.SetSubstituteStrings(new LocSubstring(Match3.CurrentLevelIndex.ToString(CultureInfo.InvariantCulture)));
        goalList.OrNull()?.BindGoals(false);
        PlaceColumns();
        UpdateUI();
    }

    void UpdateUI()
    {
        if (boardController is null || turnsRemaining == null || boardController.TurnsRemaining == previousTurnsRemaining) return;
        int turns = boardController.TurnsRemaining;
        previousTurnsRemaining = turns;
        turnsRemaining.Text = turns == int.MaxValue ? "∞" : Math.Max(0, turns).ToString(CultureInfo.InvariantCulture);
        bool areFew = turns <= FewMoves && !boardController.BoardState.EORActive;
        if (turnsTweener == null || turnsTweener.IsAnimating == areFew) return;
        if (areFew) turnsTweener.Play();
        else
        {
            turnsTweener.Stop();
            turnsTweener.Reset();
        }
    }

    void PraiseMove()
    {
        if (callout != null && Match3.BoardController is { BoardState.EORActive: false } controller) callout.ComboAchieved(controller.CurrentCombo).Forget();
    }
}
