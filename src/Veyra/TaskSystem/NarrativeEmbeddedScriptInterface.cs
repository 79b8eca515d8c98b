using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Progression;
using Veyra.Scripts;
using static Veyra.Server.Narrative;

namespace Veyra.TaskSystem;

/// <summary>What scripts can query about the story, as api.narrative. Chapters and tasks are those of the main branch.</summary>
public sealed class NarrativeEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "narrative";

    public bool OnDefaultBranch => PlayerStory.Narrative.OnDefaultBranch;

    public bool ChapterIsLocked => PlayerStory.Narrative.IsChapterLocked;

    public bool HasAlreadyActiveTask => Tasks.HasActiveTask;

    public StatusOfChapter ChapterStatus => Tasks.ChapterStatus;

    public int LastCompletedTaskIndex =>
        Tasks.LastCompletedTask is { } task && task.GetTaskChapterAndIndex(out _, out int index) ? index : -1;

    public bool ChapterIsComplete => AvailableTasks is { } open && (ChapterIsLocked || open.Count == 0);

    public bool CanAffordNextTask => Tasks.CanAffordNextTask(includeGate: true);

    public bool HasRewardsOrUnlocksToGive => Service.Get<IProgressionSystemService>().HasRewardsOrUnlocksToGive;

    public string NextAvailableTaskId => AvailableTasks?.FirstOrDefault()?.TaskId ?? "";

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    static List<TaskNode>? AvailableTasks =>
        Chapter(PlayerStory.MainChapter)?.GetAllAvailableTaskNodesForChapter(Tasks.CanTasksStartExpiring);

    public bool HasCompletedTask(int chapterIndex, int taskIndex)
    {
        if (chapterIndex < PlayerStory.MainChapter) return true;
        if (ChapterOrError(chapterIndex) is not { } chapter) return false;
        if (chapter.GetTaskNodeAtIndex(taskIndex) is { } task) return Tasks.HasCompletedTask(task.TaskId);
        EngineLog.Error($"Could not find task with index: {taskIndex}, on chapter: {chapterIndex}");
        return false;
    }

    public int GetCompletedTasksInChapter(int chapterIndex) =>
        ChapterOrError(chapterIndex)?.GetAllCompletedTaskNodesForChapter().Count ?? 0;

    public bool TaskIsAvailable(int chapterIndex, int taskIndex) => TaskOfPresentChapter(chapterIndex, taskIndex)?.IsViewable() ?? false;

    public bool CanAffordTask(int chapterIndex, int taskIndex) =>
        TaskOfPresentChapter(chapterIndex, taskIndex)?.CurrencyCost <= PlayerStory.Stars;

    public bool TaskIsAvailableAndAffordable(int chapterIndex, int taskIndex) =>
        TaskIsAvailable(chapterIndex, taskIndex) && CanAffordTask(chapterIndex, taskIndex);

    static ChapterMasterNode? Chapter(int index) => Tasks.GetChapterNode(index, NarrativeMode.MarenNarrative);

    static ChapterMasterNode? ChapterOrError(int index)
    {
        var chapter = Chapter(index);
        if (chapter is null) EngineLog.Error($"Could not find chapter with index: {index}");
        return chapter;
    }

    static TaskNode? TaskOfPresentChapter(int chapterIndex, int taskIndex) =>
        chapterIndex == PlayerStory.MainChapter ? Chapter(chapterIndex)?.GetTaskNodeAtIndex(taskIndex) : null;
}
