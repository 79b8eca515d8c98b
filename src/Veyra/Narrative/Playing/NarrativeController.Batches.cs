namespace Veyra.StoryScenes;

// Moving from one batch to the next, and distributing each among the screen handlers.
public sealed partial class NarrativeController
{
    /// <summary>A handler in charge, with the nodes of the batch that it claimed.</summary>
    public readonly record struct ScreenHandlerTracker(NarrativeScreenHandlerBase screenHandler, List<NarrativeNodeBase> nodesBeingHandled);

    List<NarrativeScreenHandlerBase> narrativeScreenHandlers = [];

    [NotAuthored] public List<ScreenHandlerTracker> CurrentScreenHandlers { get; private set; } = [];

    public string CurrentActiveNodeId => CurrentNarrativeStateInfo.Nodes.FirstOrDefault()?.nodeId ?? "";

    public List<NarrativeNodeBase> NextNodes => GetFutureNodesBatch(1);

    /// <summary>The batch this many steps ahead, as things stand now. Has no side effects.</summary>
    public List<NarrativeNodeBase> GetFutureNodesBatch(int forwardSteps)
    {
        List<NarrativeNodeBase> batch = [.. CurrentNarrativeStateInfo.Nodes];
        for (int step = 0; step < forwardSteps; step++) batch = BatchAfter(batch, static node => node.GetNextNodes());
        return batch;
    }

    /// <summary>Moves on to a batch. If it is empty, returns to the last open question, or else ends the scene.</summary>
    public void MoveOnToNodesBatch(List<NarrativeNodeBase> nodesBatch)
    {
        if (nodesBatch.Count > 0) SetNodes(nodesBatch, true);
        else if (fallbackNodesWhenDialogueFinished.TryPop(out var question)) SetNode(question);
        else CurrentState = ControllerState.DialogueFinished;
    }

    public void SetNode(NarrativeNodeBase node) => SetNodes([node], true);

    public void SetNodes(List<NarrativeNodeBase> nodes, bool sendToScreenHandlers)
    {
        if (CurrentNarrativeStateInfo.Nodes.Count > 0) narrativeStateInfoStack.Add(CurrentNarrativeStateInfo);
        var step = CurrentNarrativeStateInfo = CurrentNarrativeStateInfo.Clone(nodes);
        if (step.CurrentScreenEffect == ScreenEffectNode.ScreenEffect.FadeInScreen) step.CurrentScreenEffect = null;
        foreach (var node in step.Nodes)
        {
            if (!narrativeStateInfoStack.Exists(earlier => earlier.Nodes.Contains(node))) node.InitialiseNode();
            if (node is DialogueNode line) ResolveDialogueNodeChanges(line);
            else if (node is ScreenEffectNode effect) ResolveScreenEffectNodeChanges(effect);
        }
        if (sendToScreenHandlers) RefreshScreenHandlers();
    }

    public List<ScreenHandlerTracker> GetScreenHandlers() => GetScreenHandlers(CurrentNarrativeStateInfo.Nodes);

    /// <summary>Gives each node to the first handler that wants it.</summary>
    public List<ScreenHandlerTracker> GetScreenHandlers(List<NarrativeNodeBase> nodes)
    {
        List<NarrativeNodeBase> unclaimed = [.. nodes];
        List<ScreenHandlerTracker> trackers = [];
        foreach (var handler in narrativeScreenHandlers)
        {
            if (unclaimed.Count == 0) break;
            if (!handler.CanEnterScreenHandler(unclaimed, out var claimed)) continue;
            unclaimed.RemoveAll(claimed.Contains);
            trackers.Add(new(handler, claimed));
        }
        foreach (var node in unclaimed.Where(node => node.RequiresScreenHandler))
            EngineLog.Warning($"Node [{node.GetType().FullName}] does not have an assigned NarrativeScreenHandlerBase, "
                + "Please add a handler to take care of it.");
        return trackers;
    }

    /// <summary>Shows the current batch. If no handler claims it, the screen stays as it is.</summary>
    public void RefreshScreenHandlers() => PutInCharge(GetScreenHandlers());

    /// <summary>If several lines follow the same node, only the first is used: one person speaks at a time.</summary>
    static List<NarrativeNodeBase> BatchAfter(List<NarrativeNodeBase> batch, Func<NarrativeNodeBase, List<NarrativeNodeBase>> nextOf)
    {
        List<NarrativeNodeBase> result = [];
        foreach (var node in batch)
        {
            bool hasGivenLine = false;
            foreach (var next in nextOf(node))
            {
                if (result.Contains(next) || batch.Contains(next) || next is DialogueNode && hasGivenLine) continue;
                hasGivenLine |= next is DialogueNode;
                result.Add(next);
            }
        }
        return result;
    }

    void FindScreenHandlers()
    {
        narrativeScreenHandlers =
            [.. Object.GetComponentsInChildren<NarrativeScreenHandlerBase>(includeInactive: true).OrderBy(handler => handler.Order)];
        foreach (var handler in narrativeScreenHandlers)
        {
            handler.Initialise(this);
            handler.Hide();
        }
    }

    void PutInCharge(List<ScreenHandlerTracker> trackers)
    {
        if (trackers.Count == 0) return;
        ExitScreenHandlersExcept(trackers);
        foreach (var (handler, nodes) in trackers) handler.Show(nodes);
    }

    void ExitScreenHandlersExcept(List<ScreenHandlerTracker> successors)
    {
        var before = CurrentScreenHandlers;
        CurrentScreenHandlers = successors;
        foreach (var (handler, _) in before)
            if (!successors.Exists(tracker => tracker.screenHandler == handler)) handler.Exit();
    }

    /// <returns>Whether all of them are ready.</returns>
    bool UpdateScreenHandlers()
    {
        bool areReady = true;
        foreach (var (handler, _) in CurrentScreenHandlers)
        {
            handler.UpdateHandler();
            areReady &= handler.IsReadyToMoveOn;
        }
        return areReady;
    }

    void TryMoveOnToNextNodesBatch()
    {
        if (!isAwaitingNodeResolution) MoveOn().Forget();
    }

    async Task MoveOn()
    {
        int begunIn = run;
        try
        {
            await ResolveCurrentNodesBatch();
            if (run == begunIn) MoveOnToNodesBatch(NextNodes);
        }
        catch (Exception error) when (run == begunIn) { LeaveBecauseOf(error); }
    }

    async Task ResolveCurrentNodesBatch()
    {
        int begunIn = run;
        isAwaitingNodeResolution = true;
        foreach (var node in CurrentNarrativeStateInfo.Nodes.ToArray())
        {
            node.ResolveNode();
            await node.ResolveNodeAsync();
            if (run != begunIn) return;
            if (node.FallbackToThisNodeWhenDialogueIsOver) fallbackNodesWhenDialogueFinished.Push(node);
        }
        foreach (var (handler, _) in CurrentScreenHandlers)
        {
            handler.OnAfterResolvedNode();
            await handler.OnAfterResolvedNodeAsync();
            if (run != begunIn) return;
        }
        isAwaitingNodeResolution = false;
    }

    /// <summary>Skips the rest of the scene. Only batches with an essential node are shown and take effect.</summary>
    async Task SkipToEnd()
    {
        HashSet<NarrativeNodeBase> passed = [];
        for (var batch = NextBatchWhenSkipping(); !batch.TrueForAll(passed.Contains); batch = NextBatchWhenSkipping())
        {
            passed.UnionWith(batch);
            SetNodes(batch, false);
            var essential = batch.FindAll(node => node.NodeExecutionRequirement == NodeExecutionRequirement.Essential);
            if (essential.Count == 0) continue;
            PutInCharge(GetScreenHandlers(essential));
            await ResolveCurrentNodesBatch();
        }
    }

    List<NarrativeNodeBase> NextBatchWhenSkipping()
    {
        var batch = BatchAfter(CurrentNarrativeStateInfo.Nodes, static node => node.GetNextNodesWhenSkipped());
        while (batch.Count == 0 && fallbackNodesWhenDialogueFinished.TryPop(out var question))
            batch = BatchAfter([question], static node => node.GetNextNodesWhenSkipped());
        return batch;
    }
}
