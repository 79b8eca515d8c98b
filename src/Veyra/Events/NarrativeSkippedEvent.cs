namespace Veyra.Events;

/// <summary>The player has skipped the rest of a story scene.</summary>
public struct NarrativeSkippedEvent
{
    public int NarrativeChapter;

    /// <summary>"N/A" when no task owns the scene.</summary>
    public string TaskId;

    /// <summary>Counted from 0 within the chapter; -1 when no task owns the scene.</summary>
    public int TaskIndex;

    public string NarrativeNodeId;

    /// <summary>Empty when no task owns the scene.</summary>
    public string NarrativeBranchID;

    public int NarrativeNodesViewedCount;
}
