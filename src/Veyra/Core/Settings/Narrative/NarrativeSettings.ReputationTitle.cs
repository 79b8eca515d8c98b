namespace Veyra.Core;

public sealed partial class NarrativeSettings
{
    /// <summary>What the player is called from one rank to another.</summary>
    public struct ReputationTitle
    {
        public string RankDisplayName;
        public int RankStartLevel, RankEndLevel;
    }
}
