using Larkspur.Events;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Scripts;
using Veyra.Server;
using static Veyra.Progression.ProgressionSystem;
using static Veyra.Server.Narrative;
using static Veyra.TaskSystem.TaskNode;

namespace Veyra.TaskSystem;

// What happens when a task's scene ends, and when a chapter does.
public sealed partial class TaskSystemService
{
    /// <summary>The task whose scene ended last, even if the player left it.</summary>
    [NotAuthored] public TaskNode? LastCompletedTask { get; private set; }

    static ILoadingTransitionService Transitions => Service.Get<ILoadingTransitionService>();

    /// <summary>Marks those tasks of the chapter as completed whose own condition says so. Saves nothing.</summary>
    public void ProcessAutocompleteTasks()
    {
        int chapter = PlayerStory.Branch.StoryChapter;
        foreach (var (index, task) in GetAllTasksForChapter(chapter).Index())
            if (task.ShouldAutoComplete() && !task.CheckIfHasBeenCompleted())
                PlayerStory.Narrative.SetChapterTaskCompleted(task.TaskNarrativeBranchMode, chapter, index, true);
    }

    /// <summary>
    /// Completes <see cref="LastCompletedTask"/>. After a task of the story, the screen stays covered for the mode that comes next.
    /// </summary>
    public async Task SaveCompletedTask()
    {
        var task = LastCompletedTask ?? throw new InvalidOperationException("Last completed task is null");
        var branch = task.TaskNarrativeBranchMode;
        task.GetTaskChapterAndIndex(out int chapter, out _);
        MarkCompleted(task);
        FireTaskCompletedEvents(task);
        if (task.customisationTask) return;         // the decoration screen claims and saves

        // Read these before the chapter can end: its rewards are claimed where they are shown.
        var progression = Service.Get<ProgressionSystemService>();
        var (rewards, reached) = (progression.GetNewlyAcquiredRewards(), progression.CurrentProgressPoint);
        bool mayEndChapter = ChapterStatus != StatusOfChapter.ChapterFinishedViaNarrative
            && branch == PlayerStory.Narrative.NarrativeDialogueMode;
        if (mayEndChapter && !HasTasksRemainingForNarrativeChapter(chapter)) FinishChapter(rewards);
        ForgetActiveTask(PlayerStory.Narrative.GetNarrativeBranchSaveData(branch));

        await Transitions.StartTransition(LoadingTransitionId.ExitNarrativeTask, LoadingTransitionType.Default);
        var user = PlayerStory.User;
        var fee = new MoneyOnItsWay();
        user.EnableCachingSaveObjectVersions();
        try
        {
            await Task.WhenAll(
                SaveCompletedTaskToServer(rewards, reached), Service.Get<IEnvironmentService>().ShowHubWorldEnvironmentAsync());
        }
        finally
        {
            fee.WaitForHome();
            user.ClearSaveObjectVersionsCache();
        }
    }

    /// <summary>Also saves what the scene has changed: if it must be played again, it mustn't make the same changes twice.</summary>
    /// <param name="reached">The progress point up to which the rewards are paid.</param>
    static async Task SaveCompletedTaskToServer(List<Reward> rewards, ProgressionDataStruct reached)
    {
        var (user, progression) = (PlayerStory.User, Service.Get<ProgressionSystemService>());
        using var hold = await user.HoldSaves("Narrative Task Completed");
        var paidUpTo = progression.LastKnownProgressPoint;
        progression.LastKnownProgressPoint = reached;
        Dictionary<string, object?> Arguments() => new()
        {
            ["coreData"] = JObject.FromObject(user.CoreData),
            ["rewards"] = rewards,
            ["catalogVersion"] = PlayerStory.Server.CatalogVersion,
        };
        await user.Pay("Entity-CompleteTask", Arguments, [SaveKeys.Narrative, SaveKeys.GenericData],
            () => progression.LastKnownProgressPoint = paidUpTo, AsyncCall.LoadingScreenType.None);
    }

    static void ForgetActiveTask(NarrativeBranchSaveDataContainer saved) => (saved.ActiveTask, saved.ActiveNodesSequence) = ("", "");

    static void StartTimers(NarrativeBranchSaveDataContainer saved, IEnumerable<TaskNode> bonusTasks)
    {
        foreach (var task in bonusTasks.Where(task => task.taskExpireTimeHours > 0))
        {
            var end = PlayerStory.Server.ServerTimeUTCNow.AddHours(task.taskExpireTimeHours);
            saved.TaskIdToExpireTimeInfoDict[task.TaskId] = new() { expireTimerSeconds = (end - DateTime.MinValue).TotalSeconds };
        }
    }

    void Event_OnNarrativeExited(object sender, NarrativeEvents.NarrativeSceneExited scene)
    {
        if (scene.narrativeDialogueOwner is TaskNode task) EndTask(task, scene.exitReason).Forget();
    }

    async Task EndTask(TaskNode task, NarrativeEvents.ExitReason reason)
    {
        LastCompletedTask = task;
        try
        {
            if (reason == NarrativeEvents.ExitReason.DialogueFinished) await SaveCompletedTask();
            else
            {
                task.GetTaskChapterAndIndex(out _, out int index);
                EventManager.Fire(this,
                    new TaskQuitEvent { TaskId = task.AnalyticsIdentifier, TaskIndex = index, ScreenTime = NarrativeScreenTime });
            }
        }
        catch (Exception error)
        {
            // The player has already been told, and mustn't be stuck in a scene that is over.
            EngineLog.Exception(error, this);
            Transitions.AllowTransitionFadeOut();
        }
        // A completed task has no card that would release its scene later.
        if (reason == NarrativeEvents.ExitReason.DialogueFinished) task.ReleaseDialogueScene();
        EmbeddedScriptService.TriggerSignpost(
            task.customisationTask ? EmbeddedScriptSignpost.OnCompleteCustomisationTask : EmbeddedScriptSignpost.OnCompleteNarrativeTask);
    }

    void MarkCompleted(TaskNode task)
    {
        var branch = task.TaskNarrativeBranchMode;
        var saved = PlayerStory.Narrative.GetNarrativeBranchSaveData(branch);
        if (task.GetTaskChapterAndIndex(out int chapter, out int index))
        {
            var bonusTasksBefore = AvailableBonusTasks(chapter, branch);
            PlayerStory.Narrative.SetChapterTaskCompleted(branch, chapter, index, true);
            StartTimers(saved, AvailableBonusTasks(chapter, branch).Except(bonusTasksBefore));
        }
        if (task.taskType == TaskType.BonusTask) saved.TotalCompletedBonusTasks++;
        else saved.TotalCompletedTasks++;
    }

    List<TaskNode> AvailableBonusTasks(int chapter, NarrativeMode? branch) =>
        GetAvailableTasksForChapter(chapter, TaskType.BonusTask, CanTasksStartExpiring, branch);

    void FireTaskCompletedEvents(TaskNode task)
    {
        task.GetTaskChapterAndIndex(out int chapter, out int index);
        EventManager.Fire(this, new TaskCompletedEvent
        {
            TaskId = task.AnalyticsIdentifier,
            ChapterId = chapter,
            TaskIndex = index,
            ScreenTime = NarrativeScreenTime,
            BonusTask = task.taskType == TaskType.BonusTask,
            NarrativeBranchID = task.TaskNarrativeBranchMode?.ToString() ?? "",
        });
        if (!task.IsInSeason || chapter != 0 || GetCompletedTasksThisChapter(true, true) is not (var count and (1 or 2))) return;
        var section = count == 1 ? PrimaryFTUESectionId.b_PrologueTaskCompleted : PrimaryFTUESectionId.b_FirstTaskComplete;
        EventManager.Fire(this, new PrimaryFTUESectionEvent(section));
    }

    void FinishChapter(List<Reward> rewards)
    {
        PlayerStory.Narrative.ProgressToNextStoryChapter();
        ChapterStatus = StatusOfChapter.ChapterFinishedViaTasksMenu;
        EventManager.Fire(this,
            new ChapterCompleteRewardsClaimedEvent { CoinsEarned = rewards.Coins(), CreditsEarned = rewards.Credits() });
    }

    void Event_OnChapterChangedEvent()
    {
        var saved = PlayerStory.Branch;
        ForgetActiveTask(saved);
        saved.TaskIdToExpireTimeInfoDict.Clear();
        StartTimers(saved, AvailableBonusTasks(saved.StoryChapter, null));
    }

    void Event_OnChapterCompleted()
    {
        ChapterStatus = StatusOfChapter.ChapterFinishedViaNarrative;
        WriteSeenTasks([]);
    }
}
