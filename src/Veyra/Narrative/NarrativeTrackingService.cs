using Larkspur.Events;
using Larkspur.GameFramework;
using Newtonsoft.Json;
using Veyra.Events;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.StoryScenes;

/// <summary>States of the story that outlast a scene. Saved by name.</summary>
public enum NarrativeStoryEvents { Bedtime = 0, CourtCase = 1 }

/// <summary>Tracks which story events are active, and reports how far the player reads.</summary>
public sealed class NarrativeTrackingService : IServiceAsync
{
    public sealed class IndividualStyleInfo
    {
        public string styleId = "";
    }

    public const string ActiveEventsSaveKey = "ActiveNarrativeEvents";

    int currentNarrativeNodeIndex;
    string? lastCompletedNodeId;

    public string EssentialsLoadingMessage => "Setting Up Narrative Events/Tracking";
    public string FinalLoadingMessage => "";

    /// <summary>The active event that began last.</summary>
    public NarrativeStoryEvents? ActiveEvent =>
        ReadActiveEvents().Find(Enum.GetNames<NarrativeStoryEvents>().Contains) is { } name ? Enum.Parse<NarrativeStoryEvents>(name) : null;

    public Task InitEssentials() => Task.CompletedTask;

    public Task InitFinal()
    {
        EventManager.Listen<CourtCaseStartedEvent>(() => SetNarrativeEventStatus(NarrativeStoryEvents.CourtCase, true));
        EventManager.Listen<ChapterChangedEvent>(() => SetNarrativeEventStatus(NarrativeStoryEvents.CourtCase, false));
        EventManager.Listen<TaskStartedEvent>(() => (currentNarrativeNodeIndex, lastCompletedNodeId) = (0, null));
        NarrativeController.Instance.OnNodeCompleted += Report;
        return Task.CompletedTask;
    }

    public bool GetNarrativeEventStatus(NarrativeStoryEvents storyEvent) => ReadActiveEvents().Contains(storyEvent.ToString());

    public bool GetNarrativeEventStatus(string? name) =>
        Enum.TryParse(name, out NarrativeStoryEvents known) && GetNarrativeEventStatus(known);

    public void SetNarrativeEventStatus(NarrativeStoryEvents storyEvent, bool isOn) => SetNarrativeEventStatus(storyEvent.ToString(), isOn);

    /// <summary>Names that aren't story events are stored too, but never count as active.</summary>
    public void SetNarrativeEventStatus(string name, bool isOn)
    {
        var active = ReadActiveEvents();
        if (active.Contains(name) == isOn) return;
        if (isOn) active.Insert(0, name);
        else active.Remove(name);
        SaveData.SetString(ActiveEventsSaveKey, JsonConvert.SerializeObject(active));
    }

    /// <summary>Newest first. Read from the record each time, since the server can replace the record.</summary>
    static List<string> ReadActiveEvents() =>
        JsonConvert.DeserializeObject<List<string>>(SaveData.GetString(ActiveEventsSaveKey, "")) ?? [];

    void Report(NarrativeNodeBase node)
    {
        if (node.nodeId == lastCompletedNodeId || NarrativeController.Instance.CurrentDialogueSceneOwner is not TaskNode task) return;
        lastCompletedNodeId = node.nodeId;
        EventManager.Fire(this,
            new CompletedNarrativeNodeEvent
            {
                NarrativeId = task.AnalyticsIdentifier, NodeId = node.nodeId, NodeIndex = currentNarrativeNodeIndex++,
            });
    }
}
