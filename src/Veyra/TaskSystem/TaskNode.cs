using System.Diagnostics.CodeAnalysis;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.NodeGraphs;
using Veyra.Core;
using Veyra.StoryScenes;
using static Veyra.Server.Narrative;

namespace Veyra.TaskSystem;

/// <summary>A step of the story that costs stars and is played as a scene, or a place in a room to furnish.</summary>
public sealed class TaskNode : NodeBase
{
    public enum TaskType { StandardTask = 0, BonusTask = 1 }

    public const string ChapterPort = "chapterNode", ViewablePort = "isViewable", AutoCompletePort = "shouldAutoComplete";
    public const string AlternativesPort = "taskOverridden", OriginalPort = "taskOverridder";

    public static readonly IReadOnlyList<TaskType> AllTaskTypes = Enum.GetValues<TaskType>();

    public string uniqueTaskId = "";
    public TaskType taskType;

    /// <summary>Replaces the face of whoever gives the task.</summary>
    public Sprite? taskIcon;

    public LocID taskDisplayName = "#906437381", taskDescription = 0;

    /// <summary>In stars; for a decoration task, the required rank.</summary>
    public int currencyCost = 1;

    /// <summary>Not playable in this version of the game.</summary>
    public bool updateLocked;

    /// <summary>The room behind the home screen while this is the next task.</summary>
    public string? hubEnvironmentId;

    public string dialogueSceneAddress = "", dialogueSceneAddressBVariant = "";

    /// <summary>One of two tasks between which the player has to choose.</summary>
    public bool showAsOrSplit;

    /// <summary>The English name of whoever gives the task.</summary>
    public string taskCharacterDisplay = "None";

    /// <summary>How long a bonus task is available once it has appeared; 0 means forever.</summary>
    public float taskExpireTimeHours = 48;

    public bool customisationTask;
    public HubWorldEnvironments environmentType;
    public int environmentIndex, categoryID;
    public string[] availableItems = [];

    /// <summary>Assigned by the chapter when it lists its tasks.</summary>
    public int roomID;

    NarrativeGraph? loadedDialogueScene;

    public string TaskId => field ??= IdOf(uniqueTaskId);

    public int CurrencyCost => currencyCost;

    public ChapterMasterNode? ChapterNode => Graph?.FindNode<ChapterMasterNode>();

    public NarrativeMode? TaskNarrativeBranchMode =>
        customisationTask ? NarrativeMode.CustomisationNarrative
        : ChapterNode is { } chapter ? GetTaskSystemMasterNode()?.GetNarrativeMode(chapter)
        : null;

    /// <summary>Neither a night nor a piece of furniture.</summary>
    public bool IsInSeason => TaskNarrativeBranchMode == DefaultNarrativeMode;

    public string AnalyticsIdentifier
    {
        get
        {
            string name = LocManager.GetTextViaLocHashID(taskDisplayName.locId, LocLanguages.English);
            return GetTaskChapterAndIndex(out int chapter, out int index)
                ? $"Chap_{chapter:00} - Task_{index + 1:00}: {name}"
                : $"Task: {name}";
        }
    }

    /// <summary>Whether the task was paid for. The player may have left its scene since.</summary>
    public bool HasBegun => PlayerStory.User.StartedNarrativeTasks.HasStartedTask(TaskId);

    /// <summary>Null for a task that has begun, because it never expires.</summary>
    public TaskTimerInfo? TaskTimerInfo =>
        PlayerStory.Branch.ActiveTask == TaskId || HasBegun ? null
        : PlayerStory.Branch.TaskIdToExpireTimeInfoDict.GetValueOrDefault(TaskId);

    /// <summary>Null without a timer; <see cref="TimeSpan.MinValue"/> once it has run out.</summary>
    public TimeSpan? RemainingTimeUntilExpire
    {
        get
        {
            if (TaskTimerInfo is not { } timer) return null;
            var remaining = DateTime.MinValue.AddSeconds(timer.expireTimerSeconds) - PlayerStory.Server.ServerTimeUTCNow;
            return remaining < TimeSpan.Zero ? TimeSpan.MinValue : remaining;
        }
    }

    public bool HasExpired => RemainingTimeUntilExpire is { TotalSeconds: < 0.1 };

    public static bool ShowAlternativeDialogueIfApplicable =>
        PlayerStory.RemoteValue("narrative_dialogue_variant") is { } variant
        && !"a".Equals(variant.StringValue ?? "a", StringComparison.OrdinalIgnoreCase);

    public static string IdOf(string uniqueTaskId) => "Task_" + uniqueTaskId;

    public static TaskSystemMasterNode? GetTaskSystemMasterNode() =>
        Service.TryGet<TaskSystemService>()?.TaskSystemOverview?.TaskSystemOverviewNode;

    public override NodeBase? GetNextNode() => null;

    public override string ToString() => TaskId;

    public bool GetTaskChapterAndIndex(out int chapterIndex, out int taskIndex)
    {
        chapterIndex = taskIndex = -1;
        return GetTaskSystemMasterNode()?.GetTaskChapterAndIndex(this, out chapterIndex, out taskIndex) ?? false;
    }

    public bool CheckIfHasBeenCompleted() =>
        GetTaskChapterAndIndex(out int chapter, out int index)
            && PlayerStory.Narrative.HasTaskBeenCompleted(chapter, index, TaskNarrativeBranchMode);

    public bool AreConditionsMet() => GetCondition(ViewablePort) ?? true;

    public bool IsViewable() => !CheckIfHasBeenCompleted() && AreConditionsMet();

    public bool ShouldAutoComplete() => GetCondition(AutoCompletePort) ?? false;

    /// <summary>The task to show instead of this one; usually this one itself.</summary>
    public TaskNode GetOverriddenTask() =>
        AreConditionsMet() ? GetConnectedNodes<TaskNode>(AlternativesPort).Find(other => other.AreConditionsMet()) ?? this : this;

    /// <summary>The scene stays loaded until it is released.</summary>
    public async Task<NarrativeGraph?> LoadDialogueScene()
    {
        if (loadedDialogueScene != null) return loadedDialogueScene;
        await Wait.NextFrame();     // reading it takes a whole frame
        if (loadedDialogueScene != null) return loadedDialogueScene;
        bool isVariant = ShowAlternativeDialogueIfApplicable && dialogueSceneAddressBVariant.Length > 0;
        try
        {
            return loadedDialogueScene =
                await VeyraAssets.LoadAssetAsync<NarrativeGraph>(isVariant ? dialogueSceneAddressBVariant : dialogueSceneAddress);
        }
        catch (Exception error)
        {
            EngineLog.Error($"TaskNode@ The scene of {TaskId} could not be loaded: {error.Message}");
            throw;
        }
    }

    public void ReleaseDialogueScene()
    {
        VeyraAssets.Release(loadedDialogueScene);
        loadedDialogueScene = null;
    }

    public bool WillCompletingTaskCompleteThisChapter()
    {
        if (taskType == TaskType.BonusTask || CheckIfHasBeenCompleted()) return false;
        var open = AvailableInChapter(TaskType.StandardTask);
        return open.TrueForAll(task => task.TaskId == TaskId) && AvailableOnceCompleted(TaskType.StandardTask).Count == 0;
    }

    public bool WillCompletingTaskExpireBonusTask(out TaskNode? bonusTask)
    {
        bonusTask = null;
        if (CheckIfHasBeenCompleted()) return false;
        var others = AvailableInChapter(TaskType.BonusTask).FindAll(task => task != this);
        if (others.Count == 0) return false;
        bonusTask = WillCompletingTaskCompleteThisChapter()
            ? others[0]
            : others.Except(AvailableOnceCompleted(TaskType.BonusTask)).FirstOrDefault();
        return bonusTask != null;
    }

    public bool WillCompletingTaskUnlockNewBonusTasks(out List<TaskNode>? newBonusTasks)
    {
        newBonusTasks = null;
        if (CheckIfHasBeenCompleted() || WillCompletingTaskCompleteThisChapter()) return false;
        newBonusTasks = [.. AvailableOnceCompleted(TaskType.BonusTask).Except(AvailableInChapter(TaskType.BonusTask))];
        return newBonusTasks.Count > 0;
    }

    List<TaskNode> AvailableInChapter(TaskType type)
    {
        var tasks = Service.Get<TaskSystemService>();
        GetTaskChapterAndIndex(out int chapter, out _);
        return tasks.GetAvailableTasksForChapter(chapter, type, tasks.CanTasksStartExpiring, TaskNarrativeBranchMode);
    }

    /// <summary>Conditions read the player's record, so the task is marked as completed there while they are checked.</summary>
    List<TaskNode> AvailableOnceCompleted(TaskType type)
    {
        if (!GetTaskChapterAndIndex(out int chapter, out int index)) return [];
        var (record, branch) = (PlayerStory.Narrative, TaskNarrativeBranchMode);
        string marks = record.GetCompletedTasksForChapter(chapter, branch);
        record.SetChapterTaskCompleted(branch, chapter, index, true);
        try { return AvailableInChapter(type); }
        finally { record.SetCompletedTasksForChapter(branch, chapter, marks); }
    }
}

public sealed class TaskCompletedConditionalNode : ConditionalNode
{
    public string taskId = "";

    public override bool GetResult()
    {
        var overview = TaskNode.GetTaskSystemMasterNode();
        if (overview is null || !string.IsNullOrWhiteSpace(taskId)) return HasOverview(overview) && IsCompleted(overview, taskId);
        string? scene = NarrativeController.Find()?.CurrentDialogueScene?.GraphName;
        EngineLog.Error($"taskId not set on TaskCompletedConditionalNode in scene: {scene}");
        return false;
    }

    internal static bool HasOverview([NotNullWhen(true)] TaskSystemMasterNode? overview)
    {
        if (overview is null) EngineLog.Error("Master Node for TaskSystemMasterNode not found.");
        return overview != null;
    }

    internal static bool IsCompleted(TaskSystemMasterNode overview, string taskId)
    {
        var task = overview.GetTaskNodeWithId(taskId);
        if (task is null) EngineLog.Error($"TaskNode at with ID [{taskId}] not found.");
        return task?.CheckIfHasBeenCompleted() ?? false;
    }
}

public sealed class MultipleTasksCompletedConditionalNode : ConditionalNode
{
    public TaskSystemMasterNode? taskSystemMasterNode;
    public List<string> taskIds = [];

    public override bool GetResult() => TaskCompletedConditionalNode.HasOverview(taskSystemMasterNode)
        && taskIds.TrueForAll(id => TaskCompletedConditionalNode.IsCompleted(taskSystemMasterNode, id));
}
