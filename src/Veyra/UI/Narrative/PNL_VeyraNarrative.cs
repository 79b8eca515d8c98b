using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The stage on which scenes are played.</summary>
// PENDING(stage): background, blur, frame bars, tooltip, debug controls, and the handlers in place of StandInReader
public sealed class PNL_VeyraNarrative : PNL_Narrative
{
    /// <summary>A scene that was asked for by its address, and what is to happen when it is over.</summary>
    NarrativeGraph? managedNarrativeGraph;
    Action? onNarrativeCompletedCallback;

    public override NarrativeController.ExitAnytimeSettings DefaultExitAnytimeSettings =>
        new() { isAllowedToExitAtAnytime = true, shouldResetDialogueScene = VeyraConsts.Debug.IsDebugMode };

    NarrativeController Controller => field ??= Object.GetComponent<NarrativeController>()!;

    /// <summary>Ends the scene as if it had been read.</summary>
    public void UI_SkipNarrative()
    {
        if (Controller.CurrentState != NarrativeController.ControllerState.PlayingDialogue) return;
        var task = Controller.CurrentDialogueSceneOwner as TaskNode;
        int index = -1;
        task?.GetTaskChapterAndIndex(out _, out index);
        EventManager.Fire(this, new NarrativeSkippedEvent
        {
            NarrativeChapter = PlayerStory.Branch.StoryChapter,
            TaskId = task?.TaskId ?? "N/A",
            TaskIndex = index,
            NarrativeNodeId = Controller.CurrentActiveNodeId,
            NarrativeBranchID = task?.TaskNarrativeBranchMode?.ToString() ?? "",
            NarrativeNodesViewedCount = Controller.NumberOfNodeSequencesCompleted,
        });
        Controller.ExitNarrativeScene(true).Forget();
    }

    protected override void OnInit()
    {
        base.OnInit();
        EventManager.Listen<RequestNarrativeViaAddressableKey>((_, request) => PlayByAddress(request).Forget(), this);
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>(OnSceneExited, this);
    }

    protected override void InitialiseNarrative()
    {
        var assets = Service.Get<NarrativeAssetsService>();
        Controller.Initialise(assets.ActorDatabase, assets.EnvironmentsDatabase, assets.ItemsDatabase, assets.EventsDatabase);
    }

    /// <summary>Whoever asked hears of the end also when there is nothing to play.</summary>
    async Task PlayByAddress(RequestNarrativeViaAddressableKey request)
    {
        string address = request.narrativeAddress ?? "";
        onNarrativeCompletedCallback = request.onNarrativeCompleted;
        try
        {
            if (ContentCatalogue.Has<NarrativeGraph>(address)) managedNarrativeGraph = await VeyraAssets.LoadAssetAsync<NarrativeGraph>(address);
            else if (address.Length > 0)
                EngineLog.Error("The Addressable that was passed in was not a Narrative Graph. Cannot play a narrative scene for you.");
        }
        finally
        {
            if (managedNarrativeGraph is null) OnSceneExited();
        }
        if (managedNarrativeGraph is not { } scene) return;
        EventManager.Fire(this, new NarrativeEvents.RequestNarrative { dialogueScene = scene, exitAnytimeSettings = DefaultExitAnytimeSettings });
    }

    void OnSceneExited()
    {
        var completed = onNarrativeCompletedCallback;
        VeyraAssets.Release(managedNarrativeGraph);
        (managedNarrativeGraph, onNarrativeCompletedCallback) = (null, null);
        completed?.Invoke();
    }
}
