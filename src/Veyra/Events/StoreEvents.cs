using Veyra.Core;

namespace Veyra.Events;

/// <summary>The store's daily reward for watching an ad was claimed.</summary>
public struct StoreDailyRewardAdClaimedEvent;

/// <summary>The store's free daily reward was claimed.</summary>
public struct StoreDailyRewardClaimedEvent;

/// <summary>The store closes, or a results popup makes sure that it is closed.</summary>
public struct StoreMenuClosedEvent;

/// <summary>The store is open.</summary>
public struct StoreMenuOpenedEvent;

/// <summary>A product of the platform store has been granted.</summary>
public struct BackendItemIAPPurchasedEvent
{
    public string ProductId;

    /// <summary>Whether the purchase earned the bonus, which doubles a currency pack.</summary>
    public bool BonusCurrencyClaimed;
}

/// <summary>The player has opened the store.</summary>
public struct NavigatedToStoreEvent
{
    /// <summary>"HubWorld Header" or "Recharge Lives".</summary>
    public string SourceScreen;
}

/// <summary>The contents of the piggy bank have been claimed.</summary>
public struct PiggyBankClaimedEvent
{
    public int ClaimedCredits;
}

/// <summary>The gift for new players has been claimed.</summary>
public struct PreWarmerClaimedEvent;

/// <summary>A promo code has been redeemed.</summary>
public struct PromoCodeRedeemedEvent
{
    /// <summary>As the player entered it.</summary>
    public string PromoCode;

    /// <summary>Null when the code granted no item.</summary>
    public string? ItemId;
}

/// <summary>Asks for the popup that shows what was bought.</summary>
public struct ShowStorePurchasesScreen
{
    /// <summary>The catalogue id of what was bought.</summary>
    public string bundleCode;
}

/// <summary>Asks for the popup that shows a bought amount of a currency.</summary>
public struct ShowStorePurchasesScreenCurrencyOnly
{
    public string currencyCode;
    public int amount;
}

/// <summary>An advertisement has ended, or could not be shown.</summary>
public struct AdFinishedEvent
{
    public AdType AdType;

    /// <summary>Whether a rewarded ad has earned its reward; always true for other ads.</summary>
    public bool Successful;

    public AdPlacement AdPlacement;
}

/// <summary>An advertisement has opened.</summary>
public struct AdOpenedEvent
{
    public AdType AdType;
    public AdPlacement AdPlacement;
}
