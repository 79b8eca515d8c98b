using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Whether the chapter has just ended, and its rewards are still to be shown.</summary>
public enum StatusOfChapter { InProgress = 0, ChapterFinishedViaNarrative = 1, ChapterFinishedViaTasksMenu = 2 }

/// <summary>The tasks that advance the story.</summary>
public interface ITaskSystemService : IService
{
    /// <summary>Whether chapters currently cost less.</summary>
    bool ApplyNarrativeCostReduction { get; }

    /// <summary>The place to show behind the home screen; null or empty for the player's home.</summary>
    string? NextTaskHubEnvironmentId { get; }

    StatusOfChapter ChapterStatus { get; set; }

    /// <summary>Also false if no task has this id.</summary>
    bool HasCompletedTask(string taskId);

    /// <summary>Whether this device has listed the task since the chapter began.</summary>
    bool HasSeenTask(string taskId);

    void MarkTaskSeen(string taskId);

    Task SaveNewActiveTask(string taskId, string? nodeSequence);

    int GetCompletedTasksThisChapter(bool countStandardTasks, bool countBonusTasks);

    /// <exception cref="InvalidOperationException">No task is in that room.</exception>
    HubWorldEnvironments GetRoomIDEnvironmentType(int roomId);

    /// <inheritdoc cref="GetRoomIDEnvironmentType"/>
    EnvironmentIndex GetRoomIDEnvironmentIndex(int roomId);
}
