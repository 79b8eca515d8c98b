using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>
/// Sees to it that a lesson and its screen don't part: it keeps the pointer away while a step waits for the game, and notices a step
/// that can't end any more, because something else has opened, its target is gone, or what it waits for doesn't come.
/// </summary>
sealed class LessonWatch
{
    /// <summary>Seconds for which a step may be out of place before it is given up.</summary>
    const float Grace = 1;

    static readonly PanelID shield = "LessonShield";

    FTUEStep? watched;

    /// <summary>Where the step began.</summary>
    BaseState? mode;

    float waited, astray;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    /// <summary>Time doesn't count while screens change, the server is asked, or an alert is read.</summary>
    static bool IsCalm => !Panels.PanelsAnimating && !Service.Get<ILoadingTransitionService>().IsCovering
        && !Panels.PanelIsActive(UIPanelIds.UnobtrusiveLoadingIcon) && ModalPanel.Top is not { IsAlert: true };

    /// <summary>Ask once a frame.</summary>
    /// <param name="step">Null while no lesson runs.</param>
    /// <returns>Whether its lesson has to be given up.</returns>
    public bool HasLost(FTUEStep? step)
    {
        if (step is null && watched is null) return false;
        if (step != watched) (watched, mode, waited, astray) = (step, null, 0, 0);
        float patience = step?.Patience ?? 0;
        if (patience == 0) Panels.Hide(shield);
        else if (!Panels.PanelIsActive(shield)) Panels.Show(shield);
        if (step is null || !IsCalm) return false;

        mode ??= GameFSM.FSM.CurrentState;
        bool hasLeftMode = mode != GameFSM.FSM.CurrentState && step is not WaitForState_FTUEStep;
        astray = hasLeftMode || step.IsAstray ? astray + Clock.UnscaledDeltaTime : 0;
        waited = patience > 0 ? waited + Clock.UnscaledDeltaTime : 0;
        return astray > Grace || waited > patience;
    }
}
