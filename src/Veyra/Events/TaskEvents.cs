namespace Veyra.Events;

/// <summary>A task of the story or of a room is done.</summary>
public struct TaskCompletedEvent
{
    public string TaskId;
    public int ChapterId;

    /// <summary>Its index in the chapter.</summary>
    public int TaskIndex;

    /// <summary>How long its scene was open, in seconds.</summary>
    public float ScreenTime;

    public string? AvailableTaskIds;
    public bool BonusTask;
    public string NarrativeBranchID;
    public int RoomID;
}

/// <summary>The player has left a task's scene before its end.</summary>
public struct TaskQuitEvent
{
    public string TaskId;

    /// <summary>Its index in the chapter.</summary>
    public int TaskIndex;

    /// <summary>How long its scene was open, in seconds.</summary>
    public float ScreenTime;
}

/// <summary>The player opens a task of the story or of a room.</summary>
public struct TaskStartedEvent
{
    public string TaskId;
    public string? TaskName;

    /// <summary>Its index in the chapter.</summary>
    public int TaskIndex;

    public string AvailableTaskIds;
    public bool Resumed;
    public int StarCost;
    public string NarrativeBranchID;
    public int roomID;
}

/// <summary>The menu of tasks shows a chapter as finished.</summary>
public struct TasksMenuChapterCompletedEvent;

/// <summary>The player's story branch has moved to another chapter. The player record is already up to date.</summary>
public struct ChapterChangedEvent;

/// <summary>A story chapter is complete, but the player record hasn't moved on yet.</summary>
public struct ChapterCompleteEvent
{
    /// <summary>Counted from 0, the prologue.</summary>
    public int chapterID;
}

/// <summary>Rewards for the story's progress have been claimed.</summary>
public struct ChapterCompleteRewardsClaimedEvent
{
    public int CoinsEarned;
    public int CreditsEarned;
}

/// <summary>The star gate in front of the next chapter has been unlocked.</summary>
public struct ChapterGateUnlockedEvent;

/// <summary>Stars fly to a task that they pay for.</summary>
public struct StarSpendFlyoutEvent
{
    /// <summary>How many fly together.</summary>
    public int StarPFXCount;
}

/// <summary>The player is shown a new rank.</summary>
public struct ReputationRankUpEvent
{
    /// <summary>Room tasks that are open and within reach.</summary>
    public int AvailableDecoTasks;

    public int CurrentMatch3Level;
    public int ReputationRank;
}
