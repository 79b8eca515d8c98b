using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>Lets scripts decide where the game goes next.</summary>
public sealed class NavigationService : IRegisterEmbeddedScriptInterface
{
    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new NavigationEmbeddedScriptInterface()];
}

/// <summary>Available to scripts as <c>api.navigation</c>.</summary>
public sealed class NavigationEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "navigation";

    public bool TaskMenuShowingDebugTasks => Tasks.TaskSelectionMode == TaskSystemService.TaskSelectionModes.DebugTasks;

    public bool IsInHubMenuState => GameFSM.FSM.IsInState("HubWorld");

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    static TaskNode? FirstPrologueTask =>
        Tasks.GetChapterNode(0)?.GetAllTaskNodesForChapter(TaskNode.TaskType.StandardTask).FirstOrDefault();

    public async Task StartFirstPrologueTask()
    {
        var task = FirstPrologueTask ?? throw new InvalidOperationException("Failed to load initial task");
        var scene = await SafeServerCall.Create(task.LoadDialogueScene).Execute();
        EventManager.Fire(this, new NarrativeEvents.RequestNarrative { dialogueScene = scene.Result!, narrativeDialogueSceneOwner = task });
        EventManager.Fire(this, new TaskStartedEvent
        {
            TaskId = task.AnalyticsIdentifier,
            AvailableTaskIds = "none",
            NarrativeBranchID = task.TaskNarrativeBranchMode?.ToString() ?? "",
        });
    }

    public Task OpenMatch3() => GameFSM.FSM.ChangeStateAsync("Match3");

    public Task OpenTaskMenu() => GameFSM.FSM.ChangeStateAsync("TasksMenu");

    public Task OpenSplashScreen() => GameFSM.FSM.ChangeStateAsync("Splash");

    public async Task OpenHubScreen()
    {
        if (IsInHubMenuState) return;
        await Wait.While(static () => Service.Get<UIPanelService>().PanelsAnimating);
        if (!IsInHubMenuState) await GameFSM.FSM.ChangeStateAsync("HubWorld");
    }

    public Task OpenNextMatch3Level() => GameFSM.FSM.IsInState("Match3") ? FSM_Match3.FSM.ChangeStateAsync("LoadLevel") : OpenMatch3();
}
