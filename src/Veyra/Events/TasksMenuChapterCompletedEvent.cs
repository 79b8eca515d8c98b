namespace Veyra.Events;

/// <summary>The menu of tasks shows a chapter as finished.</summary>
public struct TasksMenuChapterCompletedEvent;
