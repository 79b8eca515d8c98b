namespace Backend.Client;

public sealed record CatalogResult(List<CatalogItem> Catalog);

/// <summary>Something that can be owned, bought or won.</summary>
public sealed record CatalogItem
{
    public string ItemId { get; init; } = "";
    public string ItemClass { get; init; } = "";

    /// <summary>A stackable item has one instance, which counts its uses. Any other is owned only once.</summary>
    public bool IsStackable { get; init; }
    public CatalogItemConsumable? Consumable { get; init; }
    public Dictionary<string, uint>? VirtualCurrencyPrices { get; init; }
    public CatalogItemBundle? Bundle { get; init; }

    /// <summary>A JSON object as a string. Its "price_cents" is the price in real money.</summary>
    public string? CustomData { get; init; }
}

/// <param name="UsagePeriod">How many seconds a timed item lasts.</param>
/// <param name="UsagePeriodGroup">Timed items of the same group extend each other.</param>
public sealed record CatalogItemConsumable(uint? UsageCount = null, uint? UsagePeriod = null, string? UsagePeriodGroup = null);

/// <param name="BundledItems">Lists an id once per unit.</param>
public sealed record CatalogItemBundle(List<string>? BundledItems = null, Dictionary<string, uint>? BundledVirtualCurrencies = null);

/// <summary>What a player owns of one item.</summary>
public sealed record ItemInstance
{
    public string? ItemId { get; init; }
    public string? ItemInstanceId { get; init; }
    public string? ItemClass { get; init; }

    /// <summary>The new total, never a difference; null for an item that is owned only once.</summary>
    public int? RemainingUses { get; init; }
    public int? UsesIncrementedBy { get; init; }
    public DateTime? Expiration { get; init; }
    public DateTime? PurchaseDate { get; init; }

    /// <summary>Each value is JSON, as a string.</summary>
    public Dictionary<string, string>? CustomData { get; init; }
}

public sealed record InventoryResult(List<ItemInstance>? Inventory, Dictionary<string, int>? VirtualCurrency);

/// <summary>A member of "virtualCurrencyChanges".</summary>
public sealed record CurrencyChange(int Balance);
