using Larkspur.NodeGraphs;

namespace Veyra.StoryScenes;

/// <summary>One story scene, loaded by its address. Whoever loads it releases it. Its nodes remember what was chosen on them.</summary>
public class NarrativeGraph : NodeGraph
{
    public StartingNode? StartingNode => field ??= FindNode<StartingNode>();

    public string GraphName => Name;

    public IEnumerable<NarrativeNodeBase> NarrativeNodes => Nodes.OfType<NarrativeNodeBase>();

    public NarrativeNodeBase? GetNodeWithNodeId(string? nodeId) => NarrativeNodes.FirstOrDefault(node => node.nodeId == nodeId);

    /// <summary>What follows a node; the beginning of the scene follows none.</summary>
    public List<NarrativeNodeBase> GetNextNode(NarrativeNodeBase? currentNode) =>
        currentNode?.GetNextNodes() ?? (StartingNode is { } start ? [start] : []);

    /// <summary>Everybody who may come on stage, each once.</summary>
    public IEnumerable<string> GetVisibleActorIds() =>
        NarrativeNodes.SelectMany(node => node.GetVisibleActorIds()).Where(id => !string.IsNullOrWhiteSpace(id)).Distinct();
}

public enum NodeExecutionRequirement
{
    NonEssential = 0,

    /// <summary>Takes effect even when the rest of the scene is skipped.</summary>
    Essential = 1,
}

/// <summary>A step of a scene. What it looks like is up to the screen handler that claims it.</summary>
public abstract class NarrativeNodeBase : Node
{
    public const string InputPort = "inputNode", NextPort = "toNextNode";

    /// <summary>Unique in its scene. Saved progress names nodes by it.</summary>
    public string nodeId = "";

    public string NodeId => nodeId;

    /// <summary>Whether it is worth a warning when no handler claims the node.</summary>
    public virtual bool RequiresScreenHandler => true;

    public virtual NodeExecutionRequirement NodeExecutionRequirement => NodeExecutionRequirement.NonEssential;

    /// <summary>Asked once the node is resolved: whether the scene comes back to it when it runs out of nodes.</summary>
    public virtual bool FallbackToThisNodeWhenDialogueIsOver => false;

    /// <summary>The node's texts, by what they are for.</summary>
    public virtual Dictionary<string, NarrativeLocHandler>? GetNarrativeLocHandlers() => null;

    /// <summary>Runs when the scene comes to the node, but not when it comes back to it.</summary>
    public virtual void InitialiseNode() { }

    /// <summary>The node's effect, which it has when the scene moves on from it.</summary>
    public virtual void ResolveNode() { }

    /// <summary>Awaited after <see cref="ResolveNode"/>.</summary>
    public virtual Task ResolveNodeAsync() => Task.CompletedTask;

    /// <summary>Those whom the node shows, so that they can be loaded beforehand.</summary>
    public virtual IEnumerable<string> GetVisibleActorIds() => [];

    /// <summary>What follows as things stand. Asking changes nothing.</summary>
    public virtual List<NarrativeNodeBase> GetNextNodes() => NodesOn(NextPort);

    /// <summary>What follows when the rest of the scene is skipped: never a way that would lead back here.</summary>
    public virtual List<NarrativeNodeBase> GetNextNodesWhenSkipped() => GetNextNodes();

    /// <summary>What follows on any way.</summary>
    public List<NarrativeNodeBase> GetAllPossibleNextNodes() =>
        [.. Ports.Where(port => port.IsOutput).SelectMany(port => port.Connections).OfType<NarrativeNodeBase>().Distinct()];

    public override string ToString() => $"{nodeId} ({GetType().Name})";

    protected List<NarrativeNodeBase> NodesOn(string port) => GetConnectedNodes<NarrativeNodeBase>(port);
}
