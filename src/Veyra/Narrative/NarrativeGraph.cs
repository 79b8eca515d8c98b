using Larkspur.NodeGraphs;

namespace Veyra.StoryScenes;

/// <summary>One story scene, loaded by its address. Whoever loads it must release it. Its nodes remember what the player chose.</summary>
public class NarrativeGraph : NodeGraph
{
    public StartingNode? StartingNode => field ??= FindNode<StartingNode>();

    public string GraphName => Name;

    public IEnumerable<NarrativeNodeBase> NarrativeNodes => Nodes.OfType<NarrativeNodeBase>();

    public NarrativeNodeBase? GetNodeWithNodeId(string? nodeId) => NarrativeNodes.FirstOrDefault(node => node.nodeId == nodeId);

    /// <summary>The nodes that follow a node; for null, the start of the scene.</summary>
    public List<NarrativeNodeBase> GetNextNode(NarrativeNodeBase? currentNode) =>
        currentNode?.GetNextNodes() ?? (StartingNode is { } start ? [start] : []);

    /// <summary>All actors who can come on stage, without duplicates.</summary>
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

    /// <summary>Unique in its scene. Saved progress refers to nodes by this id.</summary>
    public string nodeId = "";

    public string NodeId => nodeId;

    /// <summary>Whether to log a warning if no handler claims the node.</summary>
    public virtual bool RequiresScreenHandler => true;

    public virtual NodeExecutionRequirement NodeExecutionRequirement => NodeExecutionRequirement.NonEssential;

    /// <summary>Whether the scene returns to this node when it runs out of nodes. Checked once the node is resolved.</summary>
    public virtual bool FallbackToThisNodeWhenDialogueIsOver => false;

    /// <summary>The node's texts, by purpose.</summary>
    public virtual Dictionary<string, NarrativeLocHandler>? GetNarrativeLocHandlers() => null;

    /// <summary>Runs when the scene reaches the node, but not when it returns to it.</summary>
    public virtual void InitialiseNode() { }

    /// <summary>Applies the node's effect, when the scene moves on from it.</summary>
    public virtual void ResolveNode() { }

    /// <summary>Awaited after <see cref="ResolveNode"/>.</summary>
    public virtual Task ResolveNodeAsync() => Task.CompletedTask;

    /// <summary>The actors that the node shows, so that they can be loaded in advance.</summary>
    public virtual IEnumerable<string> GetVisibleActorIds() => [];

    /// <summary>The nodes that follow in the current state. Has no side effects.</summary>
    public virtual List<NarrativeNodeBase> GetNextNodes() => NodesOn(NextPort);

    /// <summary>The nodes that follow when the rest of the scene is skipped. Never leads back here.</summary>
    public virtual List<NarrativeNodeBase> GetNextNodesWhenSkipped() => GetNextNodes();

    /// <summary>The nodes that follow on any path.</summary>
    public List<NarrativeNodeBase> GetAllPossibleNextNodes() =>
        [.. Ports.Where(port => port.IsOutput).SelectMany(port => port.Connections).OfType<NarrativeNodeBase>().Distinct()];

    public override string ToString() => $"{nodeId} ({GetType().Name})";

    protected List<NarrativeNodeBase> NodesOn(string port) => GetConnectedNodes<NarrativeNodeBase>(port);
}
