using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Asks before the player leaves a level, and says what that costs.</summary>
public sealed class PNL_ExitMatch3 : PNL_BaseM3LoseProgressPanel
{
    /// <summary>For a level that has taken a heart, and for one that hasn't.</summary>
    [Authored] SceneObject loseLifeIcon = null!, keepLifeIcon = null!;

    public void UI_Continue()
    {
        if (!guard.IsBusy && FSM_Match3.IsIn("CheckExitLevel")) FSM_Match3.FSM.ChangeState("PlayLevel");
    }

    public void UI_GiveUp() => guard.Run(async () =>
    {
        if (TryShowConfirmation()) return;
        if (FSM_Match3.IsClosingGame)
        {
            GameLoop.Quit();
            return;
        }
        await ShowHeartLoss();
        await FSM_Match3.GoHome();
    });

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        loseLifeIcon.SetActive(LevelFlow.LifeConsumedForCurrentLevel);
        keepLifeIcon.SetActive(!LevelFlow.LifeConsumedForCurrentLevel);
    }
}
