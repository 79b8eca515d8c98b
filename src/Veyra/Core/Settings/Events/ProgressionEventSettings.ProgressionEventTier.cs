namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>A step of an event and what it gives.</summary>
    public sealed class ProgressionEventTier
    {
        /// <summary>The bundle of the server's catalogue that the player gets.</summary>
        public string BundleId = "";

        public int RequiredLevelPoints, RequiredLevelGemPoints;
        public NarrativeSceneInfo NarrativeSceneInfo = new();
        public List<EventDecoration>? eventDecorations;
    }
}
