using Veyra.StoryScenes;

namespace Veyra.Events;

public static partial class NarrativeEvents
{
    /// <summary>The player has left a story scene, or finished a room task, which has no scene.</summary>
    public struct NarrativeSceneExited
    {
        public NarrativeGraph? dialogueScene;

        /// <summary>How far the player came, as a JSON list of node batches.</summary>
        public string? completedNodeSequenceJsonString;

        public object? narrativeDialogueOwner;
        public ExitReason exitReason;
    }
}
