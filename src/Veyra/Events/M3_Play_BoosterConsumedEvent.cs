using Veyra.Core;

namespace Veyra.Events;

/// <summary>A used booster has been taken from the inventory, unless it was free.</summary>
public struct M3_Play_BoosterConsumedEvent
{
    public BoosterType BoosterType;
}
