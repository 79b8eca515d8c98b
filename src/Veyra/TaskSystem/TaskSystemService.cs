using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.RemoteAssets;
using Larkspur.Utilities;
using Newtonsoft.Json;
using Veyra.Core;
using Veyra.Events;
using Veyra.Scripts;
using static Veyra.Server.Narrative;
using static Veyra.TaskSystem.TaskNode;

namespace Veyra.TaskSystem;

/// <summary>
/// Knows all tasks and the player's progress: which task is next, which ones the stars pay for, and where the story ends. If no
/// branch is specified, uses the player's current one.
/// </summary>
[DependsOn(typeof(RemoteAssetService), typeof(IRemoteConfigService))]
public sealed partial class TaskSystemService : BaseBehaviour, IServiceAsync, ITaskSystemService, IPreDownloadRemoteAssets,
    IRegisterEmbeddedScriptInterface
{
    public enum TaskSelectionModes { GameTasks = 0, DebugTasks = 1 }

    public const string SeenTasksKey = "_seenTasks";

    /// <summary>Its seal is never shown and costs nothing.</summary>
    public const int FirstChapter = 1;

    /// <summary>Bonus tasks don't expire until the player has left this chapter.</summary>
    const int LastChapterWithoutExpiry = 2;

    [Authored] string taskSystemGraphAddress = "";

    double openNarrativeTime;

    public string EssentialsLoadingMessage => "Loading Tasks";
    public string FinalLoadingMessage => "";

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new NarrativeEmbeddedScriptInterface()];

    /// <summary>Null until the service has started.</summary>
    public TaskSystemGraph? TaskSystemOverview { get; internal set; }

    public TaskSystemMasterNode TaskSystemOverviewNode =>
        TaskSystemOverview?.TaskSystemOverviewNode ?? throw new InvalidOperationException("TaskSystemService has not been initialised");

    [NotAuthored] public StatusOfChapter ChapterStatus { get; set; }

    /// <summary>Lets the player see the tasks even after the story has run out.</summary>
    [NotAuthored] public bool DisableOutOfTasksScreen { get; set; }

    public TaskSelectionModes TaskSelectionMode => TaskSelectionModes.GameTasks;

    public bool ApplyNarrativeCostReduction => PlayerStory.IsSwitchedOn("narrative_cost_reduction");

    public bool CanTasksStartExpiring => PlayerStory.MainChapter > LastChapterWithoutExpiry;

    public bool HasActiveTask => !string.IsNullOrEmpty(PlayerStory.Branch.ActiveTask);

    /// <summary>Seconds since the last scene was shown.</summary>
    public float NarrativeScreenTime => (float)(Clock.UnscaledTime - openNarrativeTime);

    /// <summary>The main story's task that was begun, or else its first open one; null if there are none left.</summary>
    public TaskNode? NextTask => IsSeasonOver ? null : NextTaskOf(NarrativeMode.MarenNarrative);

    /// <summary>The same for Odile's nights; null once all of them have been read.</summary>
    public TaskNode? NextNightTask => NextTaskOf(NarrativeMode.OdileNarrative);

    public static bool IsSeasonOver => PlayerStory.MainChapter > MaxChapter;

    public string? NextTaskHubEnvironmentId => NextTask?.hubEnvironmentId;

    public int NextTaskRequiredStars => NextTask?.CurrencyCost ?? 0;

    /// <summary>How many of the next tasks the player's stars pay for, in order.</summary>
    public int TotalFutureAffordableTasks
    {
        get
        {
            int current = PlayerStory.Branch.StoryChapter, stars = PlayerStory.Stars, count = 0;
            for (int chapter = current; chapter <= MaxChapter; chapter++)
            {
                if (chapter > current || PlayerStory.Narrative.IsChapterLocked) stars -= SealCost(chapter);
                foreach (var task in WithoutRivals(GetChapterNode(chapter)?.GetAllTaskNodesForChapter(TaskType.StandardTask) ?? []))
                {
                    if (chapter == current && task.CheckIfHasBeenCompleted()) continue;
                    if (chapter != current || !task.HasBegun) stars -= task.CurrencyCost;
                    if (stars < 0) return count;
                    count++;
                }
            }
            return count;

            static int SealCost(int chapter) => chapter != FirstChapter && StarGateFeatureEnabled && PlayerStory.Narrative.OnDefaultBranch
                ? VeyraServerSettings.Settings.NarrativeSettings.Chapters.ElementAtOrDefault(chapter).UnlockCost
                : 0;

            // Of two alternative tasks, the player can have only one: the one chosen, or else the first.
            static IEnumerable<TaskNode> WithoutRivals(List<TaskNode> tasks)
            {
                static bool WasTaken(TaskNode task) => task.CheckIfHasBeenCompleted() || task.HasBegun;
                return tasks.Except(tasks.Where(task => task.showAsOrSplit).OrderByDescending(WasTaken).Skip(1));
            }
        }
    }

    public bool HasReachedEndOfNarrative =>
        IsSeasonOver || PlayerStory.MainChapter == MaxChapter && GetViewableTasksForChapter(MaxChapter).Count == 0;

    static int MaxChapter => VeyraServerSettings.Settings.MaxChapter;

    List<TaskNode> CustomisationTasks => GetAllTasksForChapter(0, NarrativeMode.CustomisationNarrative);

    public async Task InitEssentials()
    {
        if (taskSystemGraphAddress.Length == 0)
            throw new InvalidOperationException("taskSystemGraphAddress has not been assigned on TaskSystemService");
        TaskSystemOverview = await VeyraAssets.LoadAssetAsync<TaskSystemGraph>(taskSystemGraphAddress);
        if (TaskSystemOverview?.TaskSystemOverviewNode is null)
            throw new InvalidOperationException(
                $"TaskSystemOverview.TaskSystemOverviewNode got no valid value from loading {taskSystemGraphAddress}");
        EventManager.Listen<ChapterChangedEvent>(Event_OnChapterChangedEvent, this);
        EventManager.Listen<ChapterCompleteEvent>(Event_OnChapterCompleted, this);
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>(Event_OnNarrativeExited, this);
        EventManager.Listen<NarrativeEvents.ShowNarrative>(() => openNarrativeTime = Clock.UnscaledTime, this);
        EventManager.Listen<TaskStartedEvent>(OnTaskStarted, this);
    }

    public Task InitFinal() => Task.CompletedTask;

    public async Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses()
    {
        try { return await ContentCatalogue.FindLocationsAsync(taskSystemGraphAddress); }
        catch (ContentException error)
        {
            throw new InvalidOperationException($"Fetching the task service's content failed: {error.Message}", error);
        }
    }

    /// <summary>The stars needed to open the player's current chapter.</summary>
    public static int UnlockCost => VeyraServerSettings.Settings.NarrativeSettings.Chapters[PlayerStory.Branch.StoryChapter].UnlockCost;

    /// <param name="includeGate">Whether a locked chapter must be paid for first.</param>
    public bool CanAffordNextTask(bool includeGate)
    {
        int chapter = PlayerStory.Branch.StoryChapter;
        if (GetChapterNode(chapter) is null) return false;
        if (includeGate && PlayerStory.Narrative.IsChapterLocked) return PlayerStory.Stars >= UnlockCost;
        return GetAffordableTasksInChapter(chapter, CanTasksStartExpiring).Count > 0;
    }

    public bool HasCompletedTask(string taskId) => TaskSystemOverviewNode.GetTaskNodeWithId(taskId)?.CheckIfHasBeenCompleted() ?? false;

    public bool HasTasksRemainingForNarrativeChapter(int chapter) =>
        GetChapterNode(chapter)?.GetAllViewableTaskNodesForChapter(TaskType.StandardTask).Count > 0;

    public ChapterMasterNode? GetChapterNode(int chapter, NarrativeMode? branch = null) =>
        branch is { } named ? TaskSystemOverviewNode.GetChapterMaster(named, chapter) : TaskSystemOverviewNode.GetChapterMaster(chapter);

    public List<TaskNode> GetAllTasksForChapter(int chapter, NarrativeMode? branch = null) =>
        GetChapterNode(chapter, branch)?.GetAllTaskNodesForChapter() ?? [];

    public Dictionary<int, TaskNode> GetAllTaskNodesForChapterAsDict(int chapter, NarrativeMode? branch = null) =>
        GetChapterNode(chapter, branch)?.GetAllTaskNodesForChapterAsDict() ?? [];

    public List<TaskNode> GetAvailableTasksForChapter(int chapter, TaskType taskType, bool filterExpired, NarrativeMode? branch = null) =>
        GetChapterNode(chapter, branch)?.GetAllAvailableTaskNodesForChapter(taskType, filterExpired) ?? [];

    /// <summary>The standard tasks first, then the bonus tasks.</summary>
    public List<TaskNode> GetAvailableTasksForChapter(int chapter, bool filterExpired, NarrativeMode? branch = null) =>
        [.. AllTaskTypes.SelectMany(type => GetAvailableTasksForChapter(chapter, type, filterExpired, branch)).Distinct()];

    public List<TaskNode> GetViewableTasksForChapter(int chapter) =>
        GetChapterNode(chapter)?.GetAllCurrentlyViewableTaskNodesForChapter() ?? [];

    public List<TaskNode> GetAffordableTasksInChapter(int chapter, bool filterExpired) =>
        GetChapterNode(chapter)?.GetAllAvailableTaskNodesForChapter(filterExpired).FindAll(task => task.CurrencyCost <= PlayerStory.Stars)
            ?? [];

    public List<TaskNode> GetCompletedTasksForCurrentChapter(int chapter) =>
        GetChapterNode(chapter)?.GetAllCompletedTaskNodesForChapter() ?? [];

    public int GetCompletedTasksThisChapter(bool countStandardTasks, bool countBonusTasks)
    {
        if (TaskSystemOverview?.TaskSystemOverviewNode is null) return 0;
        try
        {
            return GetCompletedTasksForCurrentChapter(PlayerStory.Branch.StoryChapter)
                .Count(task => task.taskType == TaskType.BonusTask ? countBonusTasks : countStandardTasks);
        }
        catch (Exception error)
        {
            EngineLog.Error($"Failed to query completed tasks this chapter: {error.Message}");
            return 0;
        }
    }

    public TaskNode? GetFirstRoomCustomisationTask(int roomId) => CustomisationTasks.Find(task => task.roomID == roomId);

    public TaskNode? GetLastRoomCustomisationTask(int roomId) => CustomisationTasks.FindLast(task => task.roomID == roomId);

    public TaskNode? GetNextCustomisationTask() => CustomisationTasks.Find(task => !task.CheckIfHasBeenCompleted());

    public HubWorldEnvironments GetRoomIDEnvironmentType(int roomId) => TaskOfRoom(roomId).environmentType;

    public EnvironmentIndex GetRoomIDEnvironmentIndex(int roomId) => new(TaskOfRoom(roomId).environmentIndex);

    public bool HasSeenTask(string taskId) => ReadSeenTasks().Contains(taskId);

    public void MarkTaskSeen(string taskId) => WriteSeenTasks([.. ReadSeenTasks(), taskId]);

    public Task SaveNewActiveTask(string taskId, string? nodeSequence) => SaveNewActiveTask(taskId, nodeSequence, null);

    /// <summary>Saves which task is being played, and where it continues if the player leaves.</summary>
    public async Task SaveNewActiveTask(string taskId, string? nodeSequence, NarrativeMode? branch)
    {
        var saved = PlayerStory.Narrative.GetNarrativeBranchSaveData(branch);
        if (saved.ActiveTask == taskId && saved.ActiveNodesSequence == (nodeSequence ?? "")) return;
        (saved.ActiveTask, saved.ActiveNodesSequence) = (taskId, nodeSequence ?? "");
        await AsyncCall.TrySaveProgress(() => PlayerStory.User.SaveNarrativeDataAsync("Start Narrative Task"));
    }

    /// <summary>
    /// Reports an onboarding section if this is the task that it belongs to. The flag ensures that this is checked only once.
    /// </summary>
    public static void WriteNarrativeFTUEEvent(TaskNode? task, int requiredChapter, int requiredTask, PrimaryFTUESectionId section,
        ref bool completedCheck)
    {
        if (task is null || completedCheck) return;
        completedCheck = true;
        task.GetTaskChapterAndIndex(out int chapter, out int index);
        if (task.IsInSeason && chapter == requiredChapter && index == requiredTask)
            EventManager.Fire(task, new PrimaryFTUESectionEvent(section));
    }

    void OnTaskStarted()
    {
        if (PlayerStory.Narrative.OnDefaultBranch && PlayerStory.Branch.StoryChapter == 0 && GetCompletedTasksThisChapter(true, true) == 1)
            EventManager.Fire(this, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_FirstTaskStarted));
    }

    TaskNode? NextTaskOf(NarrativeMode branch)
    {
        int chapter = PlayerStory.Narrative.GetChapterForNarrativeMode(branch);
        var open = GetChapterNode(chapter, branch)?.GetAllAvailableTaskNodesForChapter(CanTasksStartExpiring) ?? [];
        return open.Find(task => task.HasBegun) ?? open.FirstOrDefault();
    }

    TaskNode TaskOfRoom(int roomId) =>
        GetLastRoomCustomisationTask(roomId) ?? throw new InvalidOperationException($"Cannot find task for room ID {roomId}");

    static string[] ReadSeenTasks()
    {
        try { return JsonConvert.DeserializeObject<string[]>(Preferences.GetText(SeenTasksKey, "[]")) ?? []; }
        catch (JsonException) { return []; }        // at worst, a task is shown as new once more
    }

    static void WriteSeenTasks(string[] taskIds)
    {
        Preferences.SetText(SeenTasksKey, JsonConvert.SerializeObject(taskIds));
        Preferences.Save();
    }
}
