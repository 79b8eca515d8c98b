using Larkspur.GameFramework;
using Newtonsoft.Json;

namespace Veyra.Core;

/// <summary>What the story costs, and the ranks of reputation.</summary>
public sealed class NarrativeSettings
{
    /// <summary>By number. Chapters beyond the list have no gate.</summary>
    public List<ChapterSettings> Chapters = [];

    public float TaskCostReductionPower = 0.8f;

    /// <summary>The factor on chapter prices while they are reduced.</summary>
    public float ChapterCostReductionMultiplier = 0.5f;

    /// <summary>The reputation at which each rank begins, lowest first.</summary>
    public List<int> ReputationRanks = [];

    public List<ReputationTitle> ReputationTitles = [];

    /// <summary>The text speed that overrides the dialogue's own; 0 for none.</summary>
    public static float OverwrittenTextSpeed =>
        Service.TryGet<IRemoteConfigService>()?.RemoteConfigValueEquals("faster_narrative_typing", true, false) == true ? 2 : 0;

    public int GetRankFromReputation(int reputation)
    {
        int above = ReputationRanks.FindIndex(start => start > reputation);
        return above < 0 ? ReputationRanks.Count : above;
    }

    /// <summary>The reputation at which a rank begins; for anything above the last rank, that of the last.</summary>
    public int GetReputationFromRank(int rank) =>
        rank <= 0 || ReputationRanks.Count == 0 ? 0 : ReputationRanks[Math.Min(rank, ReputationRanks.Count) - 1];

    public struct ChapterSettings
    {
        /// <summary>How many stars unlock the chapter.</summary>
        public int unlockCost;

        /// <summary>The same, including any price reduction.</summary>
        [JsonIgnore]
        public readonly int UnlockCost => Service.TryGet<ITaskSystemService>() is { ApplyNarrativeCostReduction: true }
            ? (int)MathF.Ceiling(VeyraServerSettings.Settings.NarrativeSettings.ChapterCostReductionMultiplier * unlockCost) : unlockCost;
    }

    /// <summary>The player's title for a range of ranks.</summary>
    public struct ReputationTitle
    {
        public string RankDisplayName;
        public int RankStartLevel, RankEndLevel;
    }
}
