using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>Says that the season is over. The task list is still open, with everything outside the season.</summary>
public sealed class UI_Popup_ComingSoon : UIPanel_Popup_Validated
{
    public void UI_OpenTasks()
    {
        Service.Get<TaskSystemService>().DisableOutOfTasksScreen = true;
        ServerService.User.Narrative.NarrativeDialogueMode = Narrative.DefaultNarrativeMode;
        UI_ClosePopup_Confirm();
        GameFSM.FSM.ChangeStateAsync("TasksMenu").Forget();
    }

    protected override void ApplyPopupSettings(PopupSettings settings)
    {
        base.ApplyPopupSettings(settings);
        if (Service.Get<TaskSystemService>() is { NextTask: null, NextNightTask: null }) PopupBody?.Set("Tasks_MoreIsComing");
    }

    protected override void OnTurnOff() => UIStateTracker.SetLockedUIState("Hub", false);
}
