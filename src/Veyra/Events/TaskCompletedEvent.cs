namespace Veyra.Events;

/// <summary>A task of the story or of a room is done.</summary>
public struct TaskCompletedEvent
{
    public string TaskId;
    public int ChapterId;

    /// <summary>Its place in the chapter.</summary>
    public int TaskIndex;

    /// <summary>Seconds that its scene was open.</summary>
    public float ScreenTime;

    public string? AvailableTaskIds;
    public bool BonusTask;
    public string NarrativeBranchID;
    public int RoomID;
}
