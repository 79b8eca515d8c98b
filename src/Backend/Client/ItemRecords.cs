namespace Backend.Client;

public sealed record CatalogResult(List<CatalogItem> Catalog);

/// <summary>Something that can be owned, bought or won.</summary>
public sealed record CatalogItem
{
    public string ItemId { get; init; } = "";
    public string ItemClass { get; init; } = "";

    /// <summary>One instance counts the uses. What doesn't stack is owned once.</summary>
    public bool IsStackable { get; init; }
    public CatalogItemConsumable? Consumable { get; init; }
    public Dictionary<string, uint>? VirtualCurrencyPrices { get; init; }
    public CatalogItemBundle? Bundle { get; init; }

    /// <summary>The text of one JSON object. A price in money is its "price_cents".</summary>
    public string? CustomData { get; init; }
}

/// <param name="UsagePeriod">Seconds for which a timed item lasts.</param>
/// <param name="UsagePeriodGroup">Timed items of one group lengthen each other.</param>
public sealed record CatalogItemConsumable(uint? UsageCount = null, uint? UsagePeriod = null, string? UsagePeriodGroup = null);

/// <param name="BundledItems">An id once for each unit.</param>
public sealed record CatalogItemBundle(List<string>? BundledItems = null, Dictionary<string, uint>? BundledVirtualCurrencies = null);

/// <summary>What a player owns of one item.</summary>
public sealed record ItemInstance
{
    public string? ItemId { get; init; }
    public string? ItemInstanceId { get; init; }
    public string? ItemClass { get; init; }

    /// <summary>The new total, never a difference; null for what is owned once.</summary>
    public int? RemainingUses { get; init; }
    public int? UsesIncrementedBy { get; init; }
    public DateTime? Expiration { get; init; }
    public DateTime? PurchaseDate { get; init; }

    /// <summary>Each value is the text of one JSON value.</summary>
    public Dictionary<string, string>? CustomData { get; init; }
}

public sealed record InventoryResult(List<ItemInstance>? Inventory, Dictionary<string, int>? VirtualCurrency);

/// <summary>A member of "virtualCurrencyChanges".</summary>
public sealed record CurrencyChange(int Balance);
