using Veyra.StoryScenes;

namespace Veyra.Events;

public static partial class NarrativeEvents
{
    /// <summary>Asks for a story scene. It is shown once its people, outfits and room are loaded.</summary>
    public struct RequestNarrative
    {
        public NarrativeGraph? dialogueScene;

        /// <summary>On whose behalf the scene plays: a task, or nothing.</summary>
        public object? narrativeDialogueSceneOwner;

        /// <summary>Where to resume, as a JSON list of node batches; missing or empty starts at the beginning.</summary>
        public string? nodeIdsToStartFrom;

        public NarrativeController.ExitAnytimeSettings? exitAnytimeSettings;
    }
}
