using Veyra.Core;

namespace Veyra.Events;

/// <summary>The effect of an in-level booster has been applied.</summary>
public struct M3_Play_BoosterAppliedEvent
{
    public BoosterType BoosterType;
}
