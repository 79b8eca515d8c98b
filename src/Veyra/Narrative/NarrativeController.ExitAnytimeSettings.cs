namespace Veyra.StoryScenes;

public class NarrativeController
{
    /// <summary>How a story scene may be left.</summary>
    public struct ExitAnytimeSettings
    {
        public bool isAllowedToExitAtAnytime;

        /// <summary>Whether a scene that was left begins anew.</summary>
        public bool shouldResetDialogueScene;
    }
}
