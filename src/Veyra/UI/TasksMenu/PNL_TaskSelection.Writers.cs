using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

// For writers: every task of any chapter, to be opened out of turn.
public sealed partial class PNL_TaskSelection
{
    [Authored] SceneObject writersTools = null!;

    /// <summary>Lists tasks that the player hasn't come to, lets finished ones be played again, and shows the writers' buttons.</summary>
    [Authored] public bool showAllTasksDebug;

    /// <summary>Only turns the page: the player stays in their chapter.</summary>
    public void UI_PreviousPageButtonClicked() => TurnTo(currentActiveChapter - 1);

    /// <inheritdoc cref="UI_PreviousPageButtonClicked"/>
    public void UI_NextPageButtonClicked() => TurnTo(currentActiveChapter + 1);

    public void UI_ShowCustomisationTasks(bool show)
    {
        bool isOnSeason = PlayerStory.Narrative.OnDefaultBranch;
        if (show ? Mode == NarrativeMode.CustomisationNarrative : isOnSeason) return;
        ShowBranch(isOnSeason ? NarrativeMode.CustomisationNarrative : NarrativeMode.MarenNarrative);
    }

    public void UI_ToggleCustomisationTasks() => UI_ShowCustomisationTasks(Mode != NarrativeMode.CustomisationNarrative);

    public void UI_ShowTrustAndFlags() => UIPanelService.Show(UIPanelIds.NarrativeDebugMenu);

    void TurnTo(int chapter)
    {
        currentActiveChapter = Math.Clamp(chapter, 0, VeyraServerSettings.Settings.MaxChapter);
        Refresh();
    }
}

/// <summary>Among the debug tools: switches the task list to what writers need, and back.</summary>
public sealed class UI_DebugWritersTools : Component
{
    public void UI_Toggle() =>
        Service.Get<UIPanelService>().GetPanel<PNL_TaskSelection>(UIPanelIds.TaskSelection).showAllTasksDebug ^= true;
}
