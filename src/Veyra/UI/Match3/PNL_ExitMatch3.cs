using Larkspur.GameFramework;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>Asks before a level is left. The back key goes on playing.</summary>
public sealed class PNL_ExitMatch3 : UIPanel_Validated
{
    [Authored] UIGoalList? goalList;

    protected override void OnTurnOn() => goalList.OrNull()?.BindGoals(false);

    public void UI_Continue()
    {
        if (FSM_Match3.FSM.IsInState("CheckExitLevel")) FSM_Match3.FSM.ChangeState("PlayLevel");
    }

    public void UI_GiveUp()
    {
        SetInteractable(false);
        FSM_Match3.Leave();
    }

    protected override void Update()
    {
        if (Input.WasPressed(Key.Escape) && !IsAnimating) UI_Continue();
    }
}
