using Veyra.StoryScenes;

namespace Veyra.Events;

public static partial class NarrativeEvents
{
    /// <summary>The requested story scene can begin.</summary>
    public struct ShowNarrative
    {
        public NarrativeGraph? dialogueScene;

        /// <summary>On whose behalf the scene plays: a task, or nothing.</summary>
        public object? narrativeDialogueSceneOwner;

        /// <summary>Where to resume, as a JSON list of node batches; missing or empty starts at the beginning.</summary>
        public string? nodeIdsToStartFrom;

        public NarrativeController.ExitAnytimeSettings? exitAnytimeSettings;
    }
}
