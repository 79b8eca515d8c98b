namespace Veyra.Events;

/// <summary>A product of the platform store has been granted.</summary>
public struct BackendItemIAPPurchasedEvent
{
    public string ProductId;

    /// <summary>Whether the purchase earned the bonus, which doubles a currency pack.</summary>
    public bool BonusCurrencyClaimed;
}
