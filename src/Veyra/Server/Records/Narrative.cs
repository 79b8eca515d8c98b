using Larkspur.Events;
using Larkspur.GameFramework;
using Newtonsoft.Json;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Server;

/// <summary>
/// The player's progress in each branch of the story. Nothing here saves. Where a branch is optional, the default is the current one.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class Narrative : SafeSaveObject
{
    public enum NarrativeMode { MarenNarrative = 1, OdileNarrative = 2, CustomisationNarrative = 4 }

    /// <summary>The progress in one branch.</summary>
    public sealed class NarrativeBranchSaveDataContainer
    {
        /// <summary>0 is the prologue.</summary>
        public int StoryChapter { get; set; }

        /// <summary>For each chapter, one character per task: '1' if it is completed. Missing ones count as not completed.</summary>
        public Dictionary<int, string> ChapterToCompletedTaskBinaryStringDict { get; set; } = [];

        /// <summary>From 0 to 100, in the current case.</summary>
        public float JuryConfidence { get; set; }

        public int PlayerProfessionalism { get; set; }
        public Dictionary<string, TaskTimerInfo> TaskIdToExpireTimeInfoDict { get; set; } = [];
        public int TotalCompletedTasks { get; set; }
        public int TotalCompletedBonusTasks { get; set; }

        /// <summary>The id of the task whose scene is being played; empty between scenes.</summary>
        public string ActiveTask { get; set; } = "";

        /// <summary>Where that scene resumes, as JSON.</summary>
        public string ActiveNodesSequence { get; set; } = "";

        /// <summary>This and the next two: the progress up to which rewards were last paid.</summary>
        public int LastStoryChapter { get; set; }

        public float LastChapterProgress { get; set; }
        public string LastCompletedTasksStringThisChapter { get; set; } = "";
    }

    public sealed class TaskTimerInfo
    {
        /// <summary>When the task expires, in seconds of the server's clock since the year 1.</summary>
        public double expireTimerSeconds = 86400;

        public bool hasSeenFadeAway;
    }

    public const NarrativeMode DefaultNarrativeMode = NarrativeMode.MarenNarrative;

    public static readonly IReadOnlyList<NarrativeMode> NarrativeModeValues = Enum.GetValues<NarrativeMode>();

    readonly NarrativeBranchSaveDataContainer initial = new();

    public override string ObjectId => SaveKeys.Narrative;
    public override UserDataStorageType StorageType => UserDataStorageType.LargeAndModerate;

    /// <summary>The branch that is being played.</summary>
    [JsonProperty] public NarrativeMode NarrativeDialogueMode { get; set; } = DefaultNarrativeMode;

    [JsonProperty] public NarrativeMode InitialDialogueMode { get; private set; } = DefaultNarrativeMode;

    /// <summary>All branches but the initial one.</summary>
    [JsonProperty] public Dictionary<NarrativeMode, NarrativeBranchSaveDataContainer> NarrativeDialogueModeToCompletedTasks { get; } = [];

    // The initial branch is stored at the top level, as it was before there were branches.
    [JsonProperty] int StoryChapter { get => initial.StoryChapter; set => initial.StoryChapter = value; }
    [JsonProperty] float JuryConfidence { get => initial.JuryConfidence; set => initial.JuryConfidence = value; }
    [JsonProperty] int PlayerProfessionalism { get => initial.PlayerProfessionalism; set => initial.PlayerProfessionalism = value; }
    [JsonProperty] Dictionary<string, TaskTimerInfo> TaskIdToExpireTimeInfoDict => initial.TaskIdToExpireTimeInfoDict;
    [JsonProperty] int TotalCompletedTasks { get => initial.TotalCompletedTasks; set => initial.TotalCompletedTasks = value; }
    [JsonProperty]
    int TotalCompletedBonusTasks { get => initial.TotalCompletedBonusTasks; set => initial.TotalCompletedBonusTasks = value; }
    [JsonProperty] string ActiveTask { get => initial.ActiveTask; set => initial.ActiveTask = value; }
    [JsonProperty] string ActiveNodesSequence { get => initial.ActiveNodesSequence; set => initial.ActiveNodesSequence = value; }
    [JsonProperty] int LastStoryChapter { get => initial.LastStoryChapter; set => initial.LastStoryChapter = value; }
    [JsonProperty] float LastChapterProgress { get => initial.LastChapterProgress; set => initial.LastChapterProgress = value; }

    [JsonProperty]
    string LastCompletedTasksStringThisChapter
    {
        get => initial.LastCompletedTasksStringThisChapter;
        set => initial.LastCompletedTasksStringThisChapter = value;
    }

    [JsonProperty] Dictionary<int, string> ChapterToCompletedTaskBinaryStringDict => initial.ChapterToCompletedTaskBinaryStringDict;

    /// <summary>Whether chapters are opened with stars.</summary>
    public static bool StarGateFeatureEnabled => FeatureToggles.ChapterStarGateEnabled
        && Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("chapter_stargate_enabled", true, true);

    public NarrativeBranchSaveDataContainer CurrentNarBranch => GetNarrativeBranchSaveData();
    public NarrativeBranchSaveDataContainer DefaultNarBranch => GetNarrativeBranchSaveData(DefaultNarrativeMode);
    public bool OnDefaultBranch => NarrativeDialogueMode == DefaultNarrativeMode;
    public string CompletedTasksThisChapter => GetCompletedTasksForChapter(CurrentNarBranch.StoryChapter);
    public bool IsChapterLocked => CheckIsChapterLocked(false);

    public NarrativeBranchSaveDataContainer GetNarrativeBranchSaveData(NarrativeMode? wanted = null)
    {
        var branch = wanted ?? NarrativeDialogueMode;
        if (branch == InitialDialogueMode) return initial;
        if (!NarrativeDialogueModeToCompletedTasks.TryGetValue(branch, out var data))
            NarrativeDialogueModeToCompletedTasks[branch] = data = new();
        return data;
    }

    public NarrativeBranchSaveDataContainer GetCurrentNarrativeBranchSaveData() => CurrentNarBranch;

    public int GetChapterForNarrativeMode(NarrativeMode? branch = null) => GetNarrativeBranchSaveData(branch).StoryChapter;

    public string GetCompletedTasksForChapter(int chapter, NarrativeMode? branch = null) =>
        GetNarrativeBranchSaveData(branch).ChapterToCompletedTaskBinaryStringDict.GetValueOrDefault(chapter) ?? "";

    public void SetCompletedTasksForChapter(NarrativeMode? branch, int chapter, string completedTasks) =>
        GetNarrativeBranchSaveData(branch).ChapterToCompletedTaskBinaryStringDict[chapter] = completedTasks;

    public bool HasTaskBeenCompleted(int chapter, int taskIndex, NarrativeMode? branch = null) =>
        GetCompletedTasksForChapter(chapter, branch) is var tasks && taskIndex >= 0 && taskIndex < tasks.Length && tasks[taskIndex] == '1';

    public void SetChapterTaskCompleted(int chapter, int taskIndex, bool completed) =>
        SetChapterTaskCompleted(null, chapter, taskIndex, completed);

    public void SetChapterTaskCompleted(NarrativeMode? branch, int chapter, int taskIndex, bool completed)
    {
        char[] tasks = GetCompletedTasksForChapter(chapter, branch).PadRight(taskIndex + 1, '0').ToCharArray();
        tasks[taskIndex] = completed ? '1' : '0';
        SetCompletedTasksForChapter(branch, chapter, new string(tasks));
    }

    /// <summary>Moves a branch to the start of a chapter. Completed tasks stay completed.</summary>
    public void SetStoryChapter(int chapter, NarrativeMode? branch = null)
    {
        var data = GetNarrativeBranchSaveData(branch);
        (data.StoryChapter, data.JuryConfidence, data.ActiveTask, data.ActiveNodesSequence) = (chapter, 0, "", "");
    }

    public void ProgressToNextStoryChapter()
    {
        EventManager.Fire(this, new ChapterCompleteEvent { chapterID = CurrentNarBranch.StoryChapter });
        SetStoryChapter(CurrentNarBranch.StoryChapter + 1);
        EventManager.Fire(this, new ChapterChangedEvent());
    }

    public void ChangeNarrativeBranch(NarrativeMode newBranch)
    {
        NarrativeDialogueMode = newBranch;
        Service.Get<ITaskSystemService>().ChapterStatus = StatusOfChapter.InProgress;
    }

    /// <summary>Whether the current chapter of the main story is still behind its gate.</summary>
    public bool CheckIsChapterLocked(bool ignoreFeatureToggle = false)
    {
        if (!ignoreFeatureToggle && !StarGateFeatureEnabled || !OnDefaultBranch) return false;
        int chapter = CurrentNarBranch.StoryChapter;
        if (ServerService.User.CoreData.UnlockedStoryChapter >= chapter || HasBegunThisChapter) return false;
        var chapters = VeyraServerSettings.Settings.NarrativeSettings.Chapters;
        return chapter < chapters.Count && (chapters[chapter].UnlockCost != 0 || chapter == 1);
    }

    internal bool HasBegunThisChapter => CompletedTasksThisChapter.AsSpan().ContainsAnyExcept('0');
}

/// <summary>The tasks that have been paid for. The server keeps the list.</summary>
public sealed class StartedNarrativeTasks
{
    [JsonProperty] readonly List<string> startedTasks = [];

    public bool HasStartedTask(string taskId) => startedTasks.Contains(taskId);

    /// <summary>Records here what the server has just recorded.</summary>
    public void AddTaskLocal(string taskId) => startedTasks.Add(taskId);

    public void DebugClearStartedTasks() => startedTasks.Clear();
}
