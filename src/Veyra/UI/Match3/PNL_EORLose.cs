using Veyra.Match3;

namespace Veyra.UI;

/// <summary>The moves are used up: shows what was missing, and lets the player try again.</summary>
public sealed class PNL_EORLose : UIPanel_Validated
{
    [Authored] UIGoalList? goalList;

    protected override void OnTurnOn() => goalList.OrNull()?.BindGoals(false);

    public void UI_Retry()
    {
        SetInteractable(false);
        FSM_Match3.FSM.ChangeState("RestartLevel");
    }

    public void UI_Exit()
    {
        SetInteractable(false);
        FSM_Match3.Leave();
    }
}
