using Newtonsoft.Json;

namespace Veyra.StoryScenes;

// The batches that were played: going back to one, and saving and restoring them. Saved progress is a JSON list of batches, oldest
// first, each a list of node ids: [["start"],["room","line1"],["line2"]].
public sealed partial class NarrativeController
{
    /// <summary>The steps before the current one, oldest first.</summary>
    readonly List<NarrativeStepStateInfo> narrativeStateInfoStack = new(100);

    public int NumberOfNodeSequencesCompleted => narrativeStateInfoStack.Count;

    public List<NarrativeNodeBase> PreviousNodes => GetPreviousNodesBatch(1);

    public List<List<NarrativeNodeBase>> CompletedAndCurrentNodeSequenceList => CompletedBatchesAnd(CurrentNarrativeStateInfo.Nodes);

    /// <summary>Saved after a paid answer, so that the scene continues after the question.</summary>
    public List<List<NarrativeNodeBase>> CompletedNodesCurrentNodesAndNextNodesSequenceList =>
        CompletedBatchesAnd(CurrentNarrativeStateInfo.Nodes, NextNodes);

    public string CompletedNodeSequenceListJSON => ConvertNodeSequenceBatchToJSONString(CompletedBatchesAnd());

    public string CompletedAndCurrentNodeSequenceListJSON => ConvertNodeSequenceBatchToJSONString(CompletedAndCurrentNodeSequenceList);

    public string CompletedNodesCurrentNodesAndNextNodesSequenceListJSON =>
        ConvertNodeSequenceBatchToJSONString(CompletedNodesCurrentNodesAndNextNodesSequenceList);

    public static string ConvertNodeSequenceBatchToJSONString(IEnumerable<IEnumerable<NarrativeNodeBase>> nodeSequence) =>
        JsonConvert.SerializeObject(nodeSequence.Select(batch => batch.Select(node => node.nodeId)));

    /// <param name="backwardsSteps">0 is the batch just before the current one.</param>
    public List<NarrativeNodeBase> GetPreviousNodesBatch(int backwardsSteps) =>
        backwardsSteps < narrativeStateInfoStack.Count ? narrativeStateInfoStack[^(backwardsSteps + 1)].Nodes : [];

    /// <summary>Replays an earlier batch. For developers only, because its effects and prices apply again.</summary>
    /// <inheritdoc cref="GetPreviousNodesBatch"/>
    public void GoBackToPreviousNodesBatch(int backwardsSteps)
    {
        if (narrativeStateInfoStack.Count == 0) return;
        int target = Math.Max(0, narrativeStateInfoStack.Count - 1 - backwardsSteps);
        foreach (var (handler, _) in CurrentScreenHandlers)
        {
            handler.Exit();
            handler.OnNarrativeRestoredFromState();
        }
        var batch = narrativeStateInfoStack[target].Nodes;
        // Setting the batch adds the step before it to the history again.
        int kept = Math.Max(0, target - 1);
        CurrentNarrativeStateInfo = target == 0 ? new() : narrativeStateInfoStack[kept];
        narrativeStateInfoStack.RemoveRange(kept, narrativeStateInfoStack.Count - kept);
        if (target == 0) fallbackNodesWhenDialogueFinished.Clear();
        MoveOnToNodesBatch(batch);
    }

    public void DebugRestartNarrative()
    {
        if (narrativeStateInfoStack.Count == 0) return;
        foreach (var (handler, _) in CurrentScreenHandlers)
        {
            handler.Exit();
            handler.OnNarrativeRestoredFromState();
        }
        CurrentScreenHandlers = [];
        GoBackToPreviousNodesBatch(narrativeStateInfoStack.Count);
    }

    /// <summary>The batches in saved progress. If it can't be read, there are none.</summary>
    internal static List<List<string?>> ReadProgress(string? json)
    {
        try { return JsonConvert.DeserializeObject<List<List<string?>>>(json ?? "")?.FindAll(batch => batch != null) ?? []; }
        catch (JsonException error)
        {
            EngineLog.Warning($"NarrativeController@ The scene begins anew, since its saved progress can't be read: {error.Message}");
            return [];
        }
    }

    /// <summary>The same as nodes. Skips nodes that have since been removed from the scene.</summary>
    static List<List<NarrativeNodeBase>> FindBatches(NarrativeGraph scene, string? progress) =>
        [.. ReadProgress(progress).Select(ids => ids.Select(scene.GetNodeWithNodeId).OfType<NarrativeNodeBase>().ToList())
            .Where(batch => batch.Count > 0)];

    List<List<NarrativeNodeBase>> CompletedBatchesAnd(params List<NarrativeNodeBase>[] further) =>
        [.. narrativeStateInfoStack.Select(step => step.Nodes).Concat(further).Where(batch => batch.Count > 0)];

    /// <summary>
    /// Restores the stage from the saved batches. Their effects have already been applied, except for names, which last for one
    /// visit only.
    /// </summary>
    void RestoreProgress()
    {
        foreach (var batch in beginningNodeSequence) SetNodes(batch, false);
        foreach (var name in narrativeStateInfoStack.SelectMany(done => done.Nodes).OfType<OverrideCharacterNameNode>()) name.ResolveNode();
        var step = CurrentNarrativeStateInfo;
        step.ModifiedActorsInScene.Clear();
        step.NewlyAddedActorsInScene.Clear();
        step.NewlyAddedActorsInScene.AddRange(step.CurrentActorsInScene.Keys);
        foreach (var handler in narrativeScreenHandlers) handler.OnNarrativeRestoredFromState();
        RefreshScreenHandlers();
    }
}
