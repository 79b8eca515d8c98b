using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>The catalogue, and what the player owns. Every method that changes the inventory returns a new one.</summary>
public interface IInventoryInterface
{
    IInventory ParseInventory(JToken json);

    Task<IReadOnlyList<ICatalogItem>> GetCatalogAsync(string? catalogVersion = null, CancellationToken cancellationToken = default);

    /// <param name="updatedCurrencies">New balances, not differences.</param>
    /// <param name="removedItems">Instance ids.</param>
    IInventory ApplyChangesToInventory(IInventory? currentInventory, Dictionary<string, int>? updatedCurrencies,
        List<JObject>? updatedItems, HashSet<string>? removedItems);

    Task<IInventory> GetInventoryAsync(CancellationToken cancellationToken = default);

    /// <param name="amount">How many.</param>
    Task<IInventory> PurchaseItemAsync(ICatalogItem item, string currencyCode, int amount, string? catalogVersion = null,
        CancellationToken cancellationToken = default);

    Task<IInventory> GrantItemAsync(ICatalogItem item, int amount, CancellationToken cancellationToken = default);

    Task<IInventory> RevokeItemAsync(IInventoryItem? item, int amount, CancellationToken cancellationToken = default);

    Task<IInventory> RevokeItemsAsync(IEnumerable<ItemInventoryQuantity>? items, CancellationToken cancellationToken = default);

    Task<IInventory> GrantVirtualCurrencyAsync(string currencyCode, int amount, CancellationToken cancellationToken = default);

    Task<IInventory> SubtractVirtualCurrencyAsync(string currencyCode, int amount, CancellationToken cancellationToken = default);
}

/// <summary>Something that the server can give or sell.</summary>
public interface ICatalogItem
{
    string ItemId { get; }
    string ItemClass { get; }

    /// <summary>Timed items of one group share their time.</summary>
    string? UsagePeriodGroup { get; }

    /// <summary>Whether a player's units of it are one instance with a count.</summary>
    bool Stacks { get; }

    bool Consumable { get; }
    TimeSpan? UsagePeriod { get; }
    IReadOnlyDictionary<string, JToken> CustomData { get; }

    /// <summary>By currency code; null if the item has no price.</summary>
    IReadOnlyDictionary<string, uint>? VirtualCurrencyPrices { get; }

    IReadOnlyList<BundledItem> BundleItems { get; }
    IReadOnlyList<BundledItem> BundleCurrencies { get; }

    /// <summary>Changes one key of <see cref="CustomData"/> until the overrides are reset; null removes it.</summary>
    void OverwriteCustomData(string key, JToken? token);

    void ResetCustomDataOverrides();
}

/// <summary>An immutable snapshot of what the player owns.</summary>
public interface IInventory
{
    IReadOnlyList<IInventoryItem> Items { get; }

    /// <summary>Balances by currency code.</summary>
    IReadOnlyDictionary<string, int> VirtualCurrency { get; }
}

public interface IInventoryItem
{
    string ItemId { get; }
    string ItemClass { get; }
    string ItemInstanceId { get; }
    int Count { get; }
    DateTime? Expires { get; }
    DateTime? CreationDate { get; }
    IReadOnlyDictionary<string, JToken> CustomData { get; }
}

/// <summary>An amount of an item or a currency in a bundle.</summary>
public record struct BundledItem(string Id, int Quantity);

/// <summary>An amount of an instance that the player owns.</summary>
public record struct ItemInventoryQuantity(int Count, IInventoryItem Item);
