using Larkspur.GameFramework;
using Newtonsoft.Json;

namespace Veyra.Core;

public sealed partial class NarrativeSettings
{
    public struct ChapterSettings
    {
        /// <summary>Stars that open the chapter.</summary>
        public int unlockCost;

        /// <summary>The same, while chapters cost less as well.</summary>
        [JsonIgnore]
        public readonly int UnlockCost => Service.TryGet<ITaskSystemService>() is { ApplyNarrativeCostReduction: true }
            ? (int)MathF.Ceiling(VeyraServerSettings.Settings.NarrativeSettings.ChapterCostReductionMultiplier * unlockCost) : unlockCost;
    }
}
