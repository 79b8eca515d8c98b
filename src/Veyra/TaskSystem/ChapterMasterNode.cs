using Larkspur.Localisation;
using Larkspur.NodeGraphs;
using static Veyra.TaskSystem.TaskNode;

namespace Veyra.TaskSystem;

/// <summary>The tasks of one chapter, and the conditions that they wait for.</summary>
public sealed class TaskChapterGraph : NodeGraph
{
    ChapterMasterNode? chapterMasterNode;

    public ChapterMasterNode? ChapterMasterNode => chapterMasterNode ??= FindNode<ChapterMasterNode>();

    public static TaskChapterGraph Of(ChapterMasterNode chapter, IEnumerable<TaskNode> tasks)
    {
        var graph = new TaskChapterGraph();
        graph.AddNode(chapter);
        foreach (var (index, task) in tasks.Index())
            chapter.Connect(Node.NumberedPort(ChapterMasterNode.TaskPorts, index), graph.AddNode(task), ChapterPort);
        return graph;
    }

    public NodeBase? GetNextNode(NodeBase? currentNode) => currentNode is null ? ChapterMasterNode : currentNode.GetNextNode();
}

/// <summary>
/// A chapter. A task's index is its position in the list of all tasks here. The player's record stores completed tasks by index, so
/// the order must not change once a chapter is published.
/// </summary>
public sealed class ChapterMasterNode : NodeBase
{
    public const string TaskPorts = "connectedTaskNodes";

    public LocID chapterTitleTextLocId = 0, chapterDescriptionHeaderTextLocId = 0, chapterDescriptionBodyTextLocId = 0;
    public Sprite? chapterBackgroundIcon;

    /// <summary>The item that the chapter revolves around.</summary>
    public Sprite? chapterClueIcon;

    /// <summary>If above 0, the number of tasks that the player is shown instead of the actual one.</summary>
    public int tasksInChapter = -1;

    public bool isCustomisationTasks;

    List<TaskNode> cachedTaskNodes = [];
    Dictionary<int, TaskNode> cachedTaskNodesDictionary = [];

    public override NodeBase? GetNextNode() => null;

    /// <param name="taskType">Ignored in a chapter of decoration tasks.</param>
    public List<TaskNode> GetAllTaskNodesForChapter(TaskType? taskType = null)
    {
        if (cachedTaskNodes.Count == 0) cachedTaskNodes = isCustomisationTasks ? ListByRoom() : [.. ConnectedTasks];
        return taskType is { } wanted && !isCustomisationTasks ? TasksOfType(wanted) : cachedTaskNodes;
    }

    public Dictionary<int, TaskNode> GetAllTaskNodesForChapterAsDict()
    {
        if (cachedTaskNodesDictionary.Count == 0) cachedTaskNodesDictionary = GetAllTaskNodesForChapter().Index().ToDictionary();
        return cachedTaskNodesDictionary;
    }

    /// <summary>The task on a port. Empty ports count here, unlike in a task's index.</summary>
    public TaskNode? GetTaskNodeAtIndex(int portIndex) => GetConnectedNode<TaskNode>(NumberedPort(TaskPorts, portIndex));

    public int GetTaskArrayIndex(TaskNode task) => ConnectedTasks.ToList().IndexOf(task);

    public int GetTaskIndex(TaskNode task) => GetTaskIndex(task.TaskId);

    public int GetTaskIndex(string taskId)
    {
        var tasks = GetAllTaskNodesForChapter();
        for (int i = 0; i < tasks.Count; i++)
            if (tasks[i].TaskId == taskId) return i;
        return -1;
    }

    public List<TaskNode> GetAllCurrentlyViewableTaskNodesForChapter() => GetAllTaskNodesForChapter().FindAll(task => task.IsViewable());

    public List<TaskNode> GetAllViewableTaskNodesForChapter(TaskType taskType) =>
        GetAllTaskNodesForChapter(taskType).FindAll(task => task.IsViewable());

    public List<TaskNode> GetAllAvailableTaskNodesForChapter(bool filterExpired) => GetAllAvailableTaskNodesForChapter(null, filterExpired);

    public List<TaskNode> GetAllAvailableTaskNodesForChapter(TaskType? taskType, bool filterExpired) =>
        GetAllTaskNodesForChapter(taskType).FindAll(task => IsTaskAvailable(task, filterExpired));

    public static bool IsTaskAvailable(TaskNode task, bool filterExpired) => task.IsViewable() && !(filterExpired && task.HasExpired);

    public List<TaskNode> GetAllCompletedTaskNodesForChapter(TaskType? taskType = null) =>
        GetAllTaskNodesForChapter(taskType).FindAll(task => task.CheckIfHasBeenCompleted());

    /// <summary>From 0 to 1.</summary>
    public float GetTasksCompletionProgress(TaskType? taskType = null)
    {
        int all = GetAllTaskNodesForChapter(taskType).Count;
        return all == 0 ? 1 : (float)GetAllCompletedTaskNodesForChapter(taskType).Count / all;
    }

    IEnumerable<TaskNode> ConnectedTasks => GetNumberedNodes<TaskNode>(TaskPorts).Select(port => port.Node);

    List<TaskNode> TasksOfType(TaskType taskType) => cachedTaskNodes.FindAll(task => task.taskType == taskType);

    /// <summary>Cheapest first, then in the order of the graph. Each change of room in that order starts a new room number.</summary>
    List<TaskNode> ListByRoom()
    {
        List<TaskNode> tasks = [.. Graph!.Nodes.OfType<TaskNode>().OrderBy(task => task.CurrencyCost)];
        TaskNode? previous = null;
        foreach (var task in tasks)
        {
            bool isSameRoom = previous?.environmentType == task.environmentType && previous.environmentIndex == task.environmentIndex;
            task.roomID = previous is null ? 0 : previous.roomID + (isSameRoom ? 0 : 1);
            previous = task;
        }
        return tasks;
    }
}
