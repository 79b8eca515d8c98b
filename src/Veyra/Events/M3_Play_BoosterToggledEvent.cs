using Veyra.Core;

namespace Veyra.Events;

/// <summary>An in-level booster has been armed or put away.</summary>
public struct M3_Play_BoosterToggledEvent
{
    /// <summary>The armed one; null when none is.</summary>
    public BoosterType? CurrentlyEnabledBooster;
}
