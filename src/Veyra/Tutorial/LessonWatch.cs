using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>
/// Makes sure that a lesson never blocks the player for nothing. While a step waits for the game, the pointer is blocked.
/// While the player can't do what a step asks, or the game keeps it waiting for long, the lesson is hidden. It is abandoned
/// only when its screen has been left.
/// </summary>
sealed class LessonWatch
{
    /// <summary>In seconds: how long the pointer may be blocked, and how long a screen must be gone to count as left.</summary>
    const float LongestShield = 5, Grace = 1;

    static readonly PanelID shield = "LessonShield";

    FTUEStep? watched;

    /// <summary>Where the step began.</summary>
    BaseState? mode;
    ModalPanel? popup;

    float waited, gone;

    /// <summary>Whether the lesson is hidden and ignores all input.</summary>
    public bool StandsAside { get; private set; }

    public bool HasLostItsScreen => gone > Grace;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    static PNL_Darkenator Veil => Panels.GetPanel<PNL_Darkenator>(UIPanelIds.Darkenator);

    /// <summary>Time doesn't count while screens change, or the player is told to wait.</summary>
    static bool IsCalm => !Panels.PanelsAnimating && !Service.Get<ILoadingTransitionService>().IsCovering
        && !Panels.PanelIsActive(UIPanelIds.UnobtrusiveLoadingIcon);

    /// <summary>Call it once a frame.</summary>
    /// <param name="step">Null while no lesson runs.</param>
    public void Watch(FTUEStep? step)
    {
        if (step is null && watched is null) return;
        if (step != watched) (watched, mode, popup, waited, gone) = (step, null, ModalPanel.Top, 0, 0);
        // An alert is drawn above the lesson, which stays as it is until the alert is answered.
        if (step is not null && ModalPanel.Top is { IsAlert: true }) return;
        if (step is not null && IsCalm) CountTime(step);
        StandAside(step is not null && IsInTheWay(step));
        if (step is not { WaitsForGame: true } || StandsAside) Panels.Hide(shield);
        else if (!Panels.PanelIsActive(shield)) Panels.Show(shield);
    }

    void CountTime(FTUEStep step)
    {
        mode ??= GameFSM.FSM.CurrentState;
        bool hasLeftMode = mode != GameFSM.FSM.CurrentState && step is not WaitForState_FTUEStep;
        gone = hasLeftMode || Veil.IsFocusGone && ModalPanel.Top is null ? gone + Clock.UnscaledDeltaTime : 0;
        if (step.WaitsForGame) waited += Clock.UnscaledDeltaTime;
    }

    bool IsInTheWay(FTUEStep step) =>
        step.WaitsForGame && waited > LongestShield || step.IsOutOfReach || Veil.IsFocusGone || IsCovered(step);

    /// <summary>A step that points at nothing belongs to the popup that was in front when it began.</summary>
    bool IsCovered(FTUEStep step) =>
        Veil.HasFocus ? Veil.IsFocusCovered : ModalPanel.Top is { } top && top != popup && step is not ShowPopup_FTUEStep;

    void StandAside(bool isAside)
    {
        if (isAside == StandsAside) return;
        StandsAside = isAside;
        foreach (var panel in (UIPanel[])[Veil, Panels.GetPanel(UIPanelIds.FTUEDialogue)])
        {
            var group = panel.GetComponent<CanvasGroup>()!;
            (group.Alpha, group.BlocksPointer) = (isAside ? 0 : 1, !isAside);
        }
    }
}
