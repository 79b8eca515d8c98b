namespace Veyra.Events;

/// <summary>A counter of a level's goals has changed on the screen.</summary>
public struct GoalCounterUpdatedEvent;
