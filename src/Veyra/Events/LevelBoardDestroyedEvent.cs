namespace Veyra.Events;

/// <summary>A level's board is gone from the scene.</summary>
public struct LevelBoardDestroyedEvent;
