using Veyra.Core;

namespace Veyra.Events;

/// <summary>Asks for the popup that shows the rewards of a live event, before they are claimed.</summary>
public struct ShowProgressionEventRewards
{
    /// <summary>The catalogue ids of the tiers that are claimed.</summary>
    public List<string> bundleCodes;

    /// <summary>What the tiers give for rooms.</summary>
    public List<ProgressionEventSettings.EventDecoration> enviroItems;
}
