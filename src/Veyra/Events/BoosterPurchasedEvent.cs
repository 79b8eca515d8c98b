namespace Veyra.Events;

/// <summary>A booster has been bought for credits.</summary>
public struct BoosterPurchasedEvent
{
    /// <summary>The catalogue item that was bought: the booster itself, or a bundle of them.</summary>
    public string BoosterId;
}
