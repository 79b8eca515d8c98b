using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

/// <summary>The button to the tasks. It names what comes next and, if the player can afford that, shows the face of whoever asks.</summary>
public sealed class UI_StoryButton : SceneBehaviour_Validated
{
    const int OneTask = 28546618, SeveralTasks = -1993226963;

    [Authored] UILocLabelBase taskCountLabel = null!, nextTaskLabel = null!;
    [Authored] SceneObject taskCount = null!, price = null!;
    [Authored] Label priceLabel = null!;
    [Authored] UI_ActorPortrait portrait = null!;

    /// <summary>Shown only while the player can afford what comes next.</summary>
    [Authored] SceneObject[] CTAStateContainers = [];

    [Authored] bool interactable = true;

    readonly PressGuard guard = new();

    /// <summary>Whether the player can afford what comes next in the story.</summary>
    internal static bool IsReady => Price <= PlayerStory.Stars;

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    static UIPanelService Panels => Service.Get<UIPanelService>();

    /// <summary>After the season, the nights are still to be read.</summary>
    static TaskNode? Next => TaskSystemService.IsSeasonOver ? Tasks.NextNightTask : Tasks.NextTask;

    /// <summary>A sealed chapter has to be opened before its first task.</summary>
    static bool IsSealed => StarGateFeatureEnabled && PNL_TaskSelection.IsGateShown;

    /// <summary>Null when there is nothing left to read.</summary>
    static int? Price =>
        IsSealed ? TaskSystemService.UnlockCost
        : Next is { HasBegun: true } ? 0
        : Next?.CurrencyCost;

    public void RefreshUI()
    {
        if (!IsActiveAndEnabled || !GameFrameworkBootstrapper.FrameworkInitialised) return;
        var (next, cost, isReady) = (Next, Price, IsReady);
        foreach (var container in CTAStateContainers) container.SetActive(isReady);
        if (isReady) portrait.ShowGiverOf(next!.GetOverriddenTask());
        nextTaskLabel.Set(IsSealed ? PNL_TaskSelection.NameOfChapter(PlayerStory.MainChapter) : new(next?.taskDisplayName ?? "ComingSoon"));
        price.SetActive(cost > 0);
        priceLabel.Text = $"{cost}";

        int affordable = Tasks.TotalFutureAffordableTasks;
        taskCount.SetActive(affordable > 0);
        taskCountLabel.Set(affordable == 1 ? OneTask : SeveralTasks, [$"{affordable}"]);
    }

    public void UI_OnClick()
    {
        if (interactable && !PNL_Hub.IsChangingState) guard.Run(OpenTasks);
    }

    protected override void Start()
    {
        if (!GameFrameworkBootstrapper.FrameworkInitialised) return;
        var (home, rooms) = (PNL_Hub.HubInstance, Panels.GetPanel<PNL_EnvironmentDecorations>());
        home.OnRefreshUI += RefreshUI;
        rooms.onRefreshUI += RefreshUI;
        Lifetime.Register(() =>
        {
            home.OnRefreshUI -= RefreshUI;
            rooms.onRefreshUI -= RefreshUI;
        });
    }

    protected override void OnEnable() => RefreshUI();

    async Task OpenTasks()
    {
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = "homeScreen", ButtonId = "home_taskList" });
        await PNL_Hub.WaitButtonAnimation();
        PlayerStory.Narrative.NarrativeDialogueMode = NarrativeMode.MarenNarrative;
        if (TaskSystemService.IsSeasonOver && Tasks.NextNightTask != null) Tasks.DisableOutOfTasksScreen = true;
        if (Tasks.HasReachedEndOfNarrative && !Tasks.DisableOutOfTasksScreen) Panels.GetPopup(UIPopupIds.PopupComingSoon).ShowPopupOnTop();
        else await GameFSM.FSM.ChangeStateAsync(FSM_TaskMenu.StateName);
    }
}
