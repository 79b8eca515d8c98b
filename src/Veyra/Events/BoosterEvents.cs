using Veyra.Core;

namespace Veyra.Events;

/// <summary>Bombs and their combinations going off.</summary>
public interface IBoosterEvent
{
    /// <summary>True when the bomb went off on a board without animations: a copy, or one that settles before play.</summary>
    bool EventInvokedByHint { get; }
}

/// <summary>The effect of an in-level booster has been applied.</summary>
public struct M3_Play_BoosterAppliedEvent
{
    public BoosterType BoosterType;
}

/// <summary>The board has been tapped with an armed booster, whose effect comes next.</summary>
public struct M3_Play_BoosterBoardTapEvent
{
    public BoosterType BoosterType;
}

/// <summary>A used booster has been taken from the inventory, unless it was free.</summary>
public struct M3_Play_BoosterConsumedEvent
{
    public BoosterType BoosterType;
}

/// <summary>An in-level booster has been armed or put away.</summary>
public struct M3_Play_BoosterToggledEvent
{
    /// <summary>The armed one; null when none is.</summary>
    public BoosterType? CurrentlyEnabledBooster;
}

/// <summary>A booster has been bought for credits.</summary>
public struct BoosterPurchasedEvent
{
    /// <summary>The catalogue item that was bought: the booster itself, or a bundle of them.</summary>
    public string BoosterId;
}
