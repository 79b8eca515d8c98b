namespace Veyra.Events;

/// <summary>A level's board stands in the scene.</summary>
public struct LevelBoardCreatedEvent;
