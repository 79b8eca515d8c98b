using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Progression;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

// For writers: every task of any chapter, to be opened out of order.
public sealed partial class PNL_TaskSelection
{
    [Authored] SceneObject writersTools = null!;

    /// <summary>Lists tasks that the player hasn't reached, lets finished ones be replayed, and shows the writers' buttons.</summary>
    [Authored] public bool showAllTasksDebug;

    internal override bool ShowsWritersTools => showAllTasksDebug || base.ShowsWritersTools;

    /// <summary>Only turns the page: the player stays in their chapter.</summary>
    public void UI_PreviousPageButtonClicked() => TurnTo(currentActiveChapter - 1);

    /// <inheritdoc cref="UI_PreviousPageButtonClicked"/>
    public void UI_NextPageButtonClicked() => TurnTo(currentActiveChapter + 1);

    public void UI_ShowCustomisationTasks(bool show)
    {
        bool isOnSeason = PlayerStory.Narrative.OnDefaultBranch;
        if (show ? IsCustomisationMode : isOnSeason) return;
        ShowBranch(isOnSeason ? NarrativeMode.CustomisationNarrative : NarrativeMode.MarenNarrative);
    }

    public void UI_ToggleCustomisationTasks() => UI_ShowCustomisationTasks(!IsCustomisationMode);

    public void UI_ShowTrustAndFlags() => UIPanelService.Show(UIPanelIds.NarrativeDebugMenu);

    /// <summary>Hides the binder while the player furnishes the place, and brings it back afterwards.</summary>
    async Task Furnish(TaskNode task, bool mustPay)
    {
        var decorating = UIPanelService.GetPanel<PNL_EnvironmentDecorations>();
        UIPanelService.Hide(PanelId);
        try
        {
            await Service.Get<TaskNavigationService>().OpenNarrativeTask(task, mustPay, showLoadingScreen: false);
            await Wait.While(() => decorating.SavingEnvironmentChanges, Lifetime);
        }
        finally
        {
            if (GameFSM.FSM.IsInState(FSM_TaskMenu.StateName)) FSM_TaskMenu.State_ShowTasksList_OnEnter();
        }
    }

    void TurnTo(int chapter)
    {
        currentActiveChapter = Math.Clamp(chapter, 0, VeyraServerSettings.Settings.MaxChapter);
        Refresh();
    }
}

/// <summary>On a task's card: what completing it would do to bonus tasks, and a button that completes it without playing.</summary>
public sealed class UI_TaskDebugTools : Component
{
    [Authored] SceneObject skipButton = null!;
    [Authored] Label bonusTaskNotifier = null!;
    [Authored] Color bonusTaskLockTextColour = Color.Parse("#FF0000"), bonusTaskUnlockTextColour = Color.Parse("#00FF00");

    readonly PressGuard guard = new();
    TaskNode task = null!;
    PNL_BaseTaskSelection panel = null!;

    /// <summary>-1 for a task outside the player's chapter.</summary>
    int IndexInPresentChapter =>
        Service.Get<TaskSystemService>().GetChapterNode(PlayerStory.Branch.StoryChapter)?.GetTaskIndex(task) ?? -1;

    public void Show(TaskNode shown, PNL_BaseTaskSelection list)
    {
        (task, panel) = (shown, list);
        Object.SetActive(true);
        skipButton.SetActive(IndexInPresentChapter >= 0 && !task.CheckIfHasBeenCompleted());
        if (task.WillCompletingTaskUnlockNewBonusTasks(out var opened)) Say("Unlocks Bonus Task: ", opened![0], bonusTaskUnlockTextColour);
        else if (task.WillCompletingTaskExpireBonusTask(out var lost)) Say("Will Lock Bonus Task: ", lost!, bonusTaskLockTextColour);
        else bonusTaskNotifier.Text = "";
    }

    public void UI_DebugSkipButtonPressed() => guard.Run(async () =>
    {
        if (IndexInPresentChapter is not (>= 0 and var index)) return;
        PlayerStory.Narrative.SetChapterTaskCompleted(task.TaskNarrativeBranchMode, PlayerStory.Branch.StoryChapter, index, true);
        await Service.Get<ProgressionSystemService>().ClaimRewards();
        if (panel.CurrentState == UIPanel.PanelOnState) panel.Refresh();
    });

    void Say(string effect, TaskNode bonusTask, Color colour)
    {
        bonusTaskNotifier.Text = effect + LocManager.GetTextViaLocHashID(bonusTask.taskDisplayName.locId, LocLanguages.English);
        bonusTaskNotifier.Color = colour;
    }
}

/// <summary>A debug tool: switches the task list's writers' mode on or off.</summary>
public sealed class UI_DebugWritersTools : Component
{
    public void UI_Toggle() =>
        Service.Get<UIPanelService>().GetPanel<PNL_TaskSelection>(UIPanelIds.TaskSelection).showAllTasksDebug ^= true;
}
