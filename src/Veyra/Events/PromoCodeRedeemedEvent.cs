namespace Veyra.Events;

/// <summary>A promo code has been redeemed.</summary>
public struct PromoCodeRedeemedEvent
{
    /// <summary>As the player entered it.</summary>
    public string PromoCode;

    /// <summary>Null when the code granted no item.</summary>
    public string? ItemId;
}
