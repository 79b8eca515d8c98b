using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.Narrative;

namespace Veyra.StoryScenes;

/// <summary>Shows some kinds of nodes. It lies below the controller, and its object is active while it is in charge of a batch.</summary>
public abstract class NarrativeScreenHandlerBase : Component
{
    Type[] nodeTypesToHandle = [];

    /// <summary>The nodes with which it was last shown.</summary>
    [NotAuthored] public List<NarrativeNodeBase> NodesToResolve { get; set; } = [];

    /// <summary>The lower, the earlier it may claim nodes.</summary>
    public virtual int Order => 999;

    public abstract Type[] NodeTypesToHandle { get; }

    /// <summary>The scene goes on in the frame in which all handlers in charge say so.</summary>
    public abstract bool IsReadyToMoveOn { get; }

    /// <summary>Whether those on stage stay there meanwhile, since the next line may want them.</summary>
    public virtual bool KeepsStage => false;

    protected static List<NarrativeNodeBase> NextNodesAfterExit => NarrativeController.Instance.NextNodes;

    public virtual void Initialise(NarrativeController narrativeController) { }

    public virtual void OnNewNarrativeDialogueStarted() { }

    /// <summary>The scene goes on from saved progress, or was sent back to an earlier batch.</summary>
    public virtual void OnNarrativeRestoredFromState() { }

    /// <summary>Runs for each batch, also when the handler stays in charge.</summary>
    public virtual void StartHandler() { }

    public virtual void UpdateHandler() { }

    /// <summary>Runs when a batch is shown that this handler has no part in, or the next scene begins.</summary>
    public virtual void ExitHandler() { }

    public virtual void OnAfterResolvedNode() { }

    /// <summary>The next batch waits for it.</summary>
    public virtual Task OnAfterResolvedNodeAsync() => Task.CompletedTask;

    public virtual bool CanEnterScreenHandler(NarrativeNodeBase node, List<NarrativeNodeBase> allAssignableNodesThisBatch) =>
        Array.Exists(HandledTypes(), type => type.IsInstanceOfType(node));

    public bool CanEnterScreenHandler(List<NarrativeNodeBase> nodes, out List<NarrativeNodeBase> acceptedNodes)
    {
        acceptedNodes = nodes.FindAll(node => CanEnterScreenHandler(node, nodes));
        return acceptedNodes.Count > 0;
    }

    public void Show(List<NarrativeNodeBase> nodes)
    {
        NodesToResolve = [.. nodes];
        Object.SetActive(true);
        StartHandler();
    }

    public void Hide() => Object.SetActive(false);

    public void Exit()
    {
        ExitHandler();
        Hide();
    }

    /// <summary>The name by which an actor's sounds go.</summary>
    public static string GetActorFriendlyName(string actorId) =>
        NarrativeController.Instance.ActorDatabase.GetCharacterData(actorId) is { IsPlayer: false } actor
            ? LocManager.GetTextViaLocHashID(actor.characterName.locId, LocLanguages.English).Replace(' ', '_')
            : "Player_Female";

    protected static T? GetNodeOfType<T>(List<NarrativeNodeBase> nodes) where T : NarrativeNodeBase =>
        (T?)nodes.Find(static node => node is T);

    protected void FireActorSpeakingEvent(string actorId, string mood) =>
        EventManager.Fire(this, new CharacterSpeakEvent { CharacterName = GetActorFriendlyName(actorId), Emotion = mood });

    Type[] HandledTypes()
    {
        if (nodeTypesToHandle.Length == 0) nodeTypesToHandle = NodeTypesToHandle;
        return nodeTypesToHandle is { Length: > 0 } ? nodeTypesToHandle : throw new InvalidOperationException(
            $"Nothing has been assigned to NodeTypesToHandle. {GetType().Name} cannot be assigned for any Nodes.");
    }
}

/// <summary>A handler that is given the first node of its kind in each batch.</summary>
public abstract class NarrativeScreenHandler<NodeType> : NarrativeScreenHandlerBase where NodeType : NarrativeNodeBase
{
    [NotAuthored] public NarrativeController NarrativeController { get; private set; } = null!;

    /// <summary>Null when the batch has none. The handled nodes of all kinds are known before the first of them is set.</summary>
    [NotAuthored] public NodeType? HandledNode { get; private set; }

    public override Type[] NodeTypesToHandle => [typeof(NodeType)];

    protected NarrativeActorDatabase ActorDatabase => NarrativeController.ActorDatabase;
    protected NarrativeEnvironmentsDatabase EnvironmentsDatabase => NarrativeController.EnvironmentsDatabase;
    protected NarrativeItemsDatabase ItemsDatabase => NarrativeController.NarrativeItemsDatabase;
    protected NarrativeEventsDatabase EventsDatabase => NarrativeController.NarrativeEventsDatabase;

    public override void Initialise(NarrativeController narrativeController)
    {
        NarrativeController = narrativeController;
        OnInitialise();
    }

    public override void StartHandler()
    {
        HandledNode = GetNodeOfType<NodeType>(NodesToResolve);
        if (HandledNode != null) SetNode(HandledNode);
    }

    protected virtual void OnInitialise() { }

    protected abstract void SetNode(NodeType node);
}

public abstract class NarrativeScreenHandler<NodeType1, NodeType2> : NarrativeScreenHandler<NodeType1>
    where NodeType1 : NarrativeNodeBase where NodeType2 : NarrativeNodeBase
{
    [NotAuthored] public NodeType2? HandledNode02 { get; private set; }

    public override Type[] NodeTypesToHandle => [.. base.NodeTypesToHandle, typeof(NodeType2)];

    public override void StartHandler()
    {
        HandledNode02 = GetNodeOfType<NodeType2>(NodesToResolve);
        base.StartHandler();
        if (HandledNode02 != null) SetNode(HandledNode02);
    }

    protected abstract void SetNode(NodeType2 node);
}

public abstract class NarrativeScreenHandler<NodeType1, NodeType2, NodeType3> : NarrativeScreenHandler<NodeType1, NodeType2>
    where NodeType1 : NarrativeNodeBase where NodeType2 : NarrativeNodeBase where NodeType3 : NarrativeNodeBase
{
    [NotAuthored] public NodeType3? HandledNode03 { get; private set; }

    public override Type[] NodeTypesToHandle => [.. base.NodeTypesToHandle, typeof(NodeType3)];

    public override void StartHandler()
    {
        HandledNode03 = GetNodeOfType<NodeType3>(NodesToResolve);
        base.StartHandler();
        if (HandledNode03 != null) SetNode(HandledNode03);
    }

    protected abstract void SetNode(NodeType3 node);
}

public abstract class NarrativeScreenHandler<NodeType1, NodeType2, NodeType3, NodeType4>
    : NarrativeScreenHandler<NodeType1, NodeType2, NodeType3>
    where NodeType1 : NarrativeNodeBase where NodeType2 : NarrativeNodeBase
    where NodeType3 : NarrativeNodeBase where NodeType4 : NarrativeNodeBase
{
    [NotAuthored] public NodeType4? HandledNode04 { get; private set; }

    public override Type[] NodeTypesToHandle => [.. base.NodeTypesToHandle, typeof(NodeType4)];

    public override void StartHandler()
    {
        HandledNode04 = GetNodeOfType<NodeType4>(NodesToResolve);
        base.StartHandler();
        if (HandledNode04 != null) SetNode(HandledNode04);
    }

    protected abstract void SetNode(NodeType4 node);
}
