using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

public interface ITaskNavigationService : IService
{
    /// <summary>Opens the decoration screen at a task's place. Anything that isn't a task is ignored.</summary>
    void LoadCustomisationTask(object? taskNode);
}

/// <summary>Starts a chosen task: the server charges its price, then its scene or its place in a room opens.</summary>
public sealed class TaskNavigationService : ITaskNavigationService, IRegisterEmbeddedScriptInterface
{
    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new TaskNavigationEmbeddedScriptInterface()];

    static UIPanelService Panels => Service.Get<UIPanelService>();

    static ILoadingTransitionService Transitions => Service.Get<ILoadingTransitionService>();

    public void LoadCustomisationTask(object? taskNode)
    {
        if (taskNode is TaskNode task) AsyncCall.Try(OpenRoom(task), loadingScreenType: AsyncCall.LoadingScreenType.None).Forget();
    }

    /// <summary>Uncovers the screen again if the task can't be opened.</summary>
    /// <param name="purchaseTask">False for a task that has been paid for.</param>
    /// <param name="starCost">The price shown to the player, if it isn't the task's own.</param>
    public async Task OpenNarrativeTask(TaskNode task, bool purchaseTask, bool showLoadingScreen, int? starCost = null)
    {
        try
        {
            if (task.ChapterNode is not { } chapter) throw new InvalidOperationException("Cannot find master node!");
            if (TaskNode.GetTaskSystemMasterNode()?.GetNarrativeMode(chapter) is null)
                throw new InvalidOperationException("Cannot find narrative branch!");
            if (showLoadingScreen)
            {
                await Transitions.StartTransition(LoadingTransitionId.ExitMatch3);
                await Service.Get<Match3Service>().WaitMatch3ResultsSaved();
            }
            await Begin(task, purchaseTask, starCost ?? task.CurrencyCost);
            await (task.customisationTask ? RunCustomisationTask(task) : RunNarrativeTask(task));
        }
        catch
        {
            Transitions.AllowTransitionFadeOut();
            throw;
        }
    }

    /// <summary>Requests a task's scene: from after the last paid answer if the player left it, otherwise from the beginning.</summary>
    public async Task RunNarrativeTask(TaskNode task)
    {
        if (PlayerStory.Branch.ActiveTask != task.TaskId) PlayerStory.Branch.ActiveNodesSequence = "";
        bool resumes = !string.IsNullOrEmpty(PlayerStory.Branch.ActiveNodesSequence);
        NarrativeDialogueBox.SetPremiumDialogueCount(resumes ? Preferences.GetInt(StoryAnswers.PremiumCountKey, 0) : 0);
        EventManager.Fire("NarrativeTaskEntered", this);
        var scene = await task.LoadDialogueScene();
        EventManager.Fire(this, new NarrativeEvents.RequestNarrative
        {
            dialogueScene = scene,
            narrativeDialogueSceneOwner = task,
            nodeIdsToStartFrom = PlayerStory.Branch.ActiveNodesSequence,
            exitAnytimeSettings = new() { isAllowedToExitAtAnytime = true, shouldResetDialogueScene = VeyraConsts.Debug.IsDebugMode },
        });
    }

    /// <summary>Completes when the player has kept a piece for the task's place, or has left it.</summary>
    public async Task RunCustomisationTask(TaskNode task)
    {
        var list = Panels.GetPanel(UIPanelIds.CustomisationTaskSelection);
        if (list.Object.ActiveSelf)
        {
            list.SetInteractable(false);
            list.UI_ClosePopup_Confirm();
        }
        await EnterRoom(task.roomID);
        Transitions.AllowTransitionFadeOut();
        Panels.GetPanel<PNL_EnvironmentDecorations>().UpdateProgressBar();

        var lessons = Service.Get<IFTUEService>();
        await Wait.While(() => lessons.ActiveFTUE == FTUESectionId.ApartmentMenu1);
        lessons.RunFTUE(FTUESectionId.ApartmentMenu2, false, true, false).Forget();
        await Wait.Until(() => list.IsPanelClosed);
        bool isDone = await PNL_EnvironmentDecorations.SetupAndShowAndWait(new()
        {
            saveMethod = saveCustomisation => CompleteCustomisationTask(task, saveCustomisation),
            environmentType = task.environmentType,
            environmentIndex = new(task.environmentIndex),
            showOnlyItems = task.availableItems,
            completeOnSelect = true,
            autoShowCategoryIndex = task.categoryID,
        });
        if (isDone) EventManager.Fire(this, new NarrativeEvents.NarrativeSceneExited { narrativeDialogueOwner = task });
    }

    /// <summary>
    /// Shows a room, and makes it the player's current one. If it can't be shown, they stay where they were: the pieces they keep are
    /// stored for the current room, and the game can't start without it.
    /// </summary>
    internal static async Task EnterRoom(int roomId)
    {
        var user = PlayerStory.User;
        int before = user.CoreData.CurrentRoom;
        user.CoreData.CurrentRoom = roomId;
        try { await Service.Get<EnvironmentService>().ShowHomeEnvironmentAsync(showLoading: true); }
        catch
        {
            user.CoreData.CurrentRoom = before;
            throw;
        }
        if (roomId != before) AsyncCall.TrySaveProgress(() => user.SaveCoreDataAsync("Changing shown room")).Forget();
    }

    async Task OpenRoom(TaskNode task)
    {
        var level = new EnvironmentIndex(task.environmentIndex).ToLevel();
        if (!Service.Get<EnvironmentService>().EnvironmentIsLoaded(task.environmentType, level))
            await Transitions.StartTransition(LoadingTransitionId.EnterNarrativeTask);
        await OpenNarrativeTask(task, purchaseTask: true, showLoadingScreen: false);
    }

    async Task Begin(TaskNode task, bool purchaseTask, int cost)
    {
        task.GetTaskChapterAndIndex(out _, out int index);
        bool isNamed =
            LocManager.TryGetTextViaLocHashID(task.taskDisplayName, LocLanguages.English, out string title) == LocManager.LocStatus.Success;
        string taskName = "Task 01: " + (isNamed ? title : "Unknown Loc Hash");
        EventManager.Fire(this, new TaskStartedEvent
        {
            TaskId = task.AnalyticsIdentifier,
            TaskName = taskName,
            TaskIndex = index,
            AvailableTaskIds = task.AnalyticsIdentifier,
            StarCost = cost,
            NarrativeBranchID = task.TaskNarrativeBranchMode?.ToString() ?? "",
            roomID = task.customisationTask ? task.roomID : -1,
        });
        if (purchaseTask)
        {
            var call = SafeServerCall.Create(() => PlayerStory.User.RunInventoryUpdateServerScript("Entity-StartTask", new()
            {
                ["cost"] = cost,
                ["customisationTask"] = task.customisationTask,
                ["taskID"] = task.TaskId,
                ["chapterID"] = $"{PlayerStory.MainChapter}",
                ["taskName"] = taskName,
            })).WithInternetConnectionErrorMessage().AllowRetryForAllErrors();
            if (task.customisationTask) call.Execute().Forget();        // it is free, so there is nothing to wait for
            else await call.WithNoLoadingScreen().Execute();
            EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = "taskList", ButtonId = "taskRedeemButton" });
        }
        PlayerStory.User.StartedNarrativeTasks.AddTaskLocal(task.TaskId);
    }

    async Task CompleteCustomisationTask(TaskNode task, bool saveCustomisation)
    {
        const string Reason = "Completed customisation task";
        task.GetTaskChapterAndIndex(out int chapter, out int index);
        PlayerStory.Narrative.SetChapterTaskCompleted(NarrativeMode.CustomisationNarrative, chapter, index, true);
        EventManager.Fire(this, new TaskCompletedEvent
        {
            TaskId = task.AnalyticsIdentifier,
            ChapterId = chapter,
            TaskIndex = index,
            NarrativeBranchID = nameof(NarrativeMode.CustomisationNarrative),
            RoomID = task.roomID,
        });
        var screen = Panels.GetPanel<PNL_EnvironmentDecorations>();
        screen.CreateDefaultSettings();
        var celebration = screen.CompleteTask(task);
        var user = PlayerStory.User;
        await AsyncCall.TrySaveProgress(() => saveCustomisation
            ? user.SaveNarrativeAndCustomisationFilesAsync(Reason)
            : user.SaveNarrativeDataAsync(Reason));
        await celebration;
    }
}

/// <summary>Available to scripts as api.tasks.</summary>
public sealed class TaskNavigationEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "tasks";

    public bool ShowingDebugTasks => Tasks.TaskSelectionMode == TaskSystemService.TaskSelectionModes.DebugTasks;

    public bool HasAvailableCustomisationTask => Tasks.GetNextCustomisationTask()?.CurrencyCost <= PlayerStory.User.ReputationRank;

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    public Task StartTask(int chapterIndex, int taskIndex, bool purchaseTask, bool showLoadingScreen)
    {
        var chapter = Tasks.GetChapterNode(chapterIndex);
        if (chapter?.GetTaskNodeAtIndex(taskIndex) is { } task)
            return Service.Get<TaskNavigationService>().OpenNarrativeTask(task, purchaseTask, showLoadingScreen);
        EngineLog.Error(chapter is null
            ? $"Could not find chapter with index: {chapterIndex}"
            : $"Could not find task with index: {taskIndex}, in chapter: {chapterIndex}");
        return Task.CompletedTask;
    }
}
