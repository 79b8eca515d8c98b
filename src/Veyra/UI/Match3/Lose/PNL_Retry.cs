using Veyra.Core;
using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Offers another try at a level, and nothing else. The game's own levels end in <see cref="PNL_EORLose"/>.</summary>
public sealed class PNL_Retry : PNL_BaseMatch3Panel
{
    [Authored] UIGoalList? goalList;

    /// <summary>Without a heart, there is no retry.</summary>
    public void UI_Retry()
    {
        if (Player.CoreData.Lives.HasLives) FSM_Match3.FSM.ChangeState("RestartLevel");
        else FSM_Match3.GoHome().Forget();
    }

    public void UI_Exit() => FSM_Match3.GoBack();

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        goalList.OrNull()?.BindGoals(false);
        PNL_Currency.ToggleVisibleCurrencies(new() { Lives = true, PlusIconsShowing = true });
    }
}
