namespace Veyra.Events;

/// <summary>The player opens a task of the story or of a room.</summary>
public struct TaskStartedEvent
{
    public string TaskId;
    public string? TaskName;

    /// <summary>Its place in the chapter.</summary>
    public int TaskIndex;

    public string AvailableTaskIds;
    public bool Resumed;
    public int StarCost;
    public string NarrativeBranchID;
    public int roomID;
}
