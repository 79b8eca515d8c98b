using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

/// <summary>The way to the tasks. It names the next one, and when the player can afford that, whoever gives it looks out of it.</summary>
public sealed class UI_StoryButton : SceneBehaviour_Validated
{
    const int OneTask = 28546618, SeveralTasks = -1993226963;

    [Authored] UILocLabelBase taskCountLabel = null!, nextTaskLabel = null!;
    [Authored] SceneObject taskCount = null!, price = null!;
    [Authored] Label priceLabel = null!;
    [Authored] UI_ActorPortrait portrait = null!;

    /// <summary>Shown only while the next task can be begun.</summary>
    [Authored] SceneObject[] CTAStateContainers = [];

    [Authored] bool interactable = true;

    readonly PressGuard guard = new();

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    static UIPanelService Panels => Service.Get<UIPanelService>();

    public void RefreshUI()
    {
        if (!IsActiveAndEnabled || !GameFrameworkBootstrapper.FrameworkInitialised) return;
        var next = Tasks.NextTask;
        bool isPaid = next != null && PlayerStory.User.StartedNarrativeTasks.HasStartedTask(next.TaskId);
        bool isReady = isPaid || next?.CurrencyCost <= PlayerStory.Stars;
        foreach (var container in CTAStateContainers) container.SetActive(isReady);
        if (isReady) portrait.ShowGiverOf(next!.GetOverriddenTask());

        nextTaskLabel.Set(next?.taskDisplayName ?? "ComingSoon");
        // A sealed chapter asks for its own price before that of its first task.
        bool isSealed = next != null && StarGateFeatureEnabled && PlayerStory.Narrative.IsChapterLocked;
        int? cost = isSealed ? TaskSystemService.UnlockCost : next?.CurrencyCost;
        price.SetActive(cost > 0 && !isPaid);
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
        if (Tasks.HasReachedEndOfNarrative && !Tasks.DisableOutOfTasksScreen) Panels.GetPopup(UIPopupIds.PopupComingSoon).ShowPopupOnTop();
        else await GameFSM.FSM.ChangeStateAsync(FSM_TaskMenu.StateName);
    }
}
