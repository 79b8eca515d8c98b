namespace Veyra.Events;

/// <summary>A daily goal has been reached.</summary>
public struct GoalCompletedEvent
{
    public string GoalId;
}
