using Veyra.Core;

namespace Veyra.Events;

/// <summary>A bomb, or a combination of bombs, goes off.</summary>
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

/// <summary>The player has tapped the board with a booster armed. Its effect follows.</summary>
public struct M3_Play_BoosterBoardTapEvent
{
    public BoosterType BoosterType;
}

/// <summary>A used booster has been taken from the inventory, unless it was free.</summary>
public struct M3_Play_BoosterConsumedEvent
{
    public BoosterType BoosterType;
}

/// <summary>An in-level booster has been armed or disarmed.</summary>
public struct M3_Play_BoosterToggledEvent
{
    /// <summary>The armed booster, if any.</summary>
    public BoosterType? CurrentlyEnabledBooster;
}

/// <summary>A booster has been bought for credits.</summary>
public struct BoosterPurchasedEvent
{
    /// <summary>The catalogue item that was bought: the booster itself, or a bundle of them.</summary>
    public string BoosterId;
}
