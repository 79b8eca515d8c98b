using Larkspur.NodeGraphs;
using static Veyra.Server.Narrative;

namespace Veyra.TaskSystem;

/// <summary>A node of the task graphs.</summary>
public abstract class NodeBase : Node
{
    public abstract NodeBase? GetNextNode();
}

/// <summary>
/// All tasks of the game. The root leads to the branches of the story, these to their chapters, and these to their tasks.
/// </summary>
public class TaskSystemGraph : NodeGraph
{
    TaskSystemMasterNode? taskSystemOverviewNode;

    public TaskSystemMasterNode? TaskSystemOverviewNode => taskSystemOverviewNode ??= FindNode<TaskSystemMasterNode>();

    public NodeBase? GetNextNode(NodeBase? currentNode) => currentNode is null ? TaskSystemOverviewNode : currentNode.GetNextNode();
}

/// <summary>Finds chapters and tasks. If no branch is specified, uses the player's current one.</summary>
public sealed class TaskSystemMasterNode : NodeBase
{
    static NarrativeMode PlayersBranch =>
        PlayerStory.IsLoggedIn ? PlayerStory.Narrative.NarrativeDialogueMode : NarrativeMode.MarenNarrative;

    public static string PortOf(NarrativeMode branch) => branch switch
    {
        NarrativeMode.OdileNarrative => "OdileNarrativeSelectionNode",
        NarrativeMode.CustomisationNarrative => "CustomisationNarrativeSelectionNode",
        _ => "MarenNarrativeSelectionNode",
    };

    public override NodeBase? GetNextNode() => GetConnectedNode<NodeBase>(PortOf(NarrativeMode.MarenNarrative));

    /// <summary>Every variant of a branch.</summary>
    public List<NarrativeBranchSelectionNode> GetAllNarrativeBranchNode(NarrativeMode branch) =>
        GetConnectedNodes<NarrativeBranchSelectionNode>(PortOf(branch));

    /// <summary>The variant of a branch that this player gets.</summary>
    public NarrativeBranchSelectionNode? GetNarrativeBranchNode(NarrativeMode branch)
    {
        if (GetPort(PortOf(branch)) is not { Connections.Count: > 1 })
            return GetConnectedNode<NarrativeBranchSelectionNode>(PortOf(branch));
        var variants = GetAllNarrativeBranchNode(branch);
        var wanted = GetCurrentABVariantNames();
        return variants.Find(variant => wanted.Contains(variant.abVariantName))
            ?? variants.Find(variant => string.IsNullOrWhiteSpace(variant.abVariantName))
            ?? variants.FirstOrDefault();
    }

    public static List<string> GetCurrentABVariantNames() =>
        PlayerStory.RemoteValue("narrative_chapter_variant_3")?.StringValue is { Length: > 0 } names ? [.. names.Split(',')] : [];

    public Dictionary<int, ChapterSelectionNode> GetAllChapterSelectionNodes(NarrativeMode? branch = null) =>
        GetNarrativeBranchNode(branch ?? PlayersBranch)?.GetAllChapterSelectionNodes() ?? [];

    public ChapterSelectionNode[] GetAllChapterSelectionNodesWithFTUEVariants(NarrativeMode? branch = null) =>
        [.. GetAllNarrativeBranchNode(branch ?? PlayersBranch).SelectMany(variant => variant.GetAllChapterSelectionNodes().Values)];

    public int GetTotalChapters(NarrativeMode? branch = null) => GetAllChapterSelectionNodes(branch).Count;

    public ChapterMasterNode? GetChapterMaster(int chapterIndex) => GetChapterMaster(PlayersBranch, chapterIndex);

    public ChapterMasterNode? GetChapterMaster(NarrativeMode branch, int chapterIndex) =>
        GetNarrativeBranchNode(branch)?.GetChapterMaster(chapterIndex);

    public int GetChapterIndex(ChapterSelectionNode chapter) => FindInBranches(branch => branch.GetChapterIndex(chapter));

    public int GetChapterIndex(ChapterMasterNode chapter) => FindInBranches(branch => branch.GetChapterIndex(chapter));

    public int GetChapterIndex(TaskNode task) =>
        task.GetConnectedNode<ChapterMasterNode>(TaskNode.ChapterPort) is { } chapter ? GetChapterIndex(chapter) : -1;

    public bool GetTaskChapterAndIndex(TaskNode task, out int chapterIndex, out int taskIndex) =>
        GetTaskChapterAndIndex(task.TaskId, task.TaskNarrativeBranchMode, out chapterIndex, out taskIndex);

    /// <summary>Searches the player's current chapter first. Both indices are -1 if there is no such task.</summary>
    public bool GetTaskChapterAndIndex(string taskId, NarrativeMode? branch, out int chapterIndex, out int taskIndex)
    {
        var chapters = GetAllChapterSelectionNodes(branch);
        chapterIndex = PlayerStory.IsLoggedIn ? PlayerStory.Branch.StoryChapter : 0;
        if (TryFetchTaskIndexFromChapter(chapters.GetValueOrDefault(chapterIndex), taskId, out taskIndex)) return true;
        foreach (var (index, chapter) in chapters)
        {
            chapterIndex = index;
            if (TryFetchTaskIndexFromChapter(chapter, taskId, out taskIndex)) return true;
        }
        chapterIndex = -1;
        return false;
    }

    public static bool TryFetchTaskIndexFromChapter(ChapterSelectionNode? chapter, string taskId, out int taskIndex)
    {
        taskIndex = chapter?.chapterGraph?.ChapterMasterNode?.GetTaskIndex(taskId) ?? -1;
        return taskIndex >= 0;
    }

    public TaskNode? GetTaskNodeWithId(string taskId)
    {
        foreach (var branch in NarrativeModeValues)
            foreach (var chapter in GetAllChapterSelectionNodes(branch).Values)
                if (TryFetchTaskIndexFromChapter(chapter, taskId, out int index))
                    return chapter.chapterGraph!.ChapterMasterNode!.GetAllTaskNodesForChapter()[index];
        return null;
    }

    /// <summary>The branch that holds a chapter in any of its variants.</summary>
    public NarrativeMode? GetNarrativeMode(ChapterMasterNode chapter)
    {
        foreach (var branch in NarrativeModeValues)
            if (GetAllNarrativeBranchNode(branch).Exists(variant => variant.GetChapterIndex(chapter) >= 0)) return branch;
        return null;
    }

    int FindInBranches(Func<NarrativeBranchSelectionNode, int> indexIn) =>
        NarrativeModeValues.Select(GetNarrativeBranchNode).OfType<NarrativeBranchSelectionNode>()
            .Select(indexIn).FirstOrDefault(index => index >= 0, -1);
}

/// <summary>One variant of a branch of the story. Chapters that it lacks can come from another variant.</summary>
public sealed class NarrativeBranchSelectionNode : NodeBase
{
    public const string MasterPort = "taskSystemMasterInput", ChapterPorts = "chapterSelectNodes";
    public const string OverriddenPort = "overrideNarrative", OverridingPort = "overrideOutput";

    /// <summary>Empty for the default variant.</summary>
    public string abVariantName = "";

    Dictionary<int, ChapterSelectionNode> cachedChapterSelection = [];

    public override NodeBase? GetNextNode() => GetConnectedNode<NodeBase>(NumberedPort(ChapterPorts, 0));

    public void SetChapter(int chapterIndex, TaskChapterGraph? chapter)
    {
        var selection = Graph!.AddNode(new ChapterSelectionNode { chapterGraph = chapter });
        Connect(NumberedPort(ChapterPorts, chapterIndex), selection, ChapterSelectionNode.BranchPort);
    }

    public Dictionary<int, ChapterSelectionNode> GetAllChapterSelectionNodes()
    {
        if (cachedChapterSelection.Count > 0) return cachedChapterSelection;
        var chapters = new Dictionary<int, ChapterSelectionNode>(GetOverrideChapterSelectionNodes());
        foreach (var (index, chapter) in GetLocalChapterSelectionNodes()) chapters[index] = chapter;
        return cachedChapterSelection = chapters;
    }

    public Dictionary<int, ChapterSelectionNode> GetLocalChapterSelectionNodes() =>
        GetNumberedNodes<ChapterSelectionNode>(ChapterPorts).ToDictionary();

    public NarrativeBranchSelectionNode? GetOverrideNarrativeNode() => GetConnectedNode<NarrativeBranchSelectionNode>(OverriddenPort);

    public Dictionary<int, ChapterSelectionNode> GetOverrideChapterSelectionNodes() =>
        GetOverrideNarrativeNode()?.GetAllChapterSelectionNodes() ?? [];

    public int GetTotalChapters() => GetAllChapterSelectionNodes().Count;

    public ChapterMasterNode? GetChapterMaster(int chapterIndex)
    {
        if (!GetAllChapterSelectionNodes().TryGetValue(chapterIndex, out var selection)) return null;
        if (selection.chapterGraph is null)
            EngineLog.Error($"{ChapterPorts} {chapterIndex} is assigned, but the {nameof(ChapterSelectionNode)} Graph has not got a "
                + $"{nameof(ChapterMasterNode)} assigned to it.");
        return selection.chapterGraph?.ChapterMasterNode;
    }

    public int GetChapterIndex(ChapterSelectionNode chapter) => IndexOf(selection => selection == chapter);

    public int GetChapterIndex(ChapterMasterNode chapter) => IndexOf(selection => selection.chapterGraph?.ChapterMasterNode == chapter);

    int IndexOf(Predicate<ChapterSelectionNode> isMeant)
    {
        foreach (var (index, selection) in GetAllChapterSelectionNodes())
            if (isMeant(selection)) return index;
        return -1;
    }
}

public sealed class ChapterSelectionNode : NodeBase
{
    public const string BranchPort = "masterNode";

    public TaskChapterGraph? chapterGraph;

    public override NodeBase? GetNextNode() => null;
}
