namespace Veyra.Events;

/// <summary>The player wants to go from a daily goal to the room that it asks to decorate.</summary>
public struct GoToEnvironmentGoalEvent;
