using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.Narrative;

namespace Veyra.StoryScenes;

/// <summary>Shows certain types of nodes. It is below the controller, and its object is active while it is in charge of a batch.</summary>
public abstract class NarrativeScreenHandlerBase : Component
{
    Type[] nodeTypesToHandle = [];

    /// <summary>The nodes with which it was last shown.</summary>
    [NotAuthored] public List<NarrativeNodeBase> NodesToResolve { get; set; } = [];

    /// <summary>Handlers with a lower order claim nodes first.</summary>
    public virtual int Order => 999;

    public abstract Type[] NodeTypesToHandle { get; }

    /// <summary>The scene moves on as soon as this is true for all handlers in charge.</summary>
    public abstract bool IsReadyToMoveOn { get; }

    /// <summary>Whether the actors stay on stage meanwhile, since the next line may need them.</summary>
    public virtual bool KeepsStage => false;

    protected static List<NarrativeNodeBase> NextNodesAfterExit => NarrativeController.Instance.NextNodes;

    public virtual void Initialise(NarrativeController narrativeController) { }

    public virtual void OnNewNarrativeDialogueStarted() { }

    /// <summary>Runs when the scene resumes from saved progress, or returns to an earlier batch.</summary>
    public virtual void OnNarrativeRestoredFromState() { }

    /// <summary>Runs for each batch, even if the handler stays in charge.</summary>
    public virtual void StartHandler() { }

    public virtual void UpdateHandler() { }

    /// <summary>Runs when a batch is shown in which this handler has no part, or when the next scene starts.</summary>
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

    /// <summary>The name that identifies an actor's sounds.</summary>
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

/// <summary>A handler that receives the first node of its type in each batch.</summary>
public abstract class NarrativeScreenHandler<NodeType> : NarrativeScreenHandlerBase where NodeType : NarrativeNodeBase
{
    [NotAuthored] public NarrativeController NarrativeController { get; private set; } = null!;

    /// <summary>Null if the batch has none. With several types, all handled nodes are known before the first is set.</summary>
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
