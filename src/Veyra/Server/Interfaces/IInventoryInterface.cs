using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>What can be had, and what the player has. Whatever changes the inventory gives a new one back.</summary>
public interface IInventoryInterface
{
    IInventory ParseInventory(JToken _json);

    Task<IReadOnlyList<ICatalogItem>> GetCatalogAsync(string? _catalogVersion = null, CancellationToken _cancellationToken = default);

    /// <param name="_updatedCurrencies">New balances, not differences.</param>
    /// <param name="_removedItems">Ids of instances.</param>
    IInventory ApplyChangesToInventory(IInventory? _currentInventory, Dictionary<string, int>? _updatedCurrencies,
        List<JObject>? _updatedItems, HashSet<string>? _removedItems);

    Task<IInventory> GetInventoryAsync(CancellationToken _cancellationToken = default);

    /// <param name="_amount">How many.</param>
    Task<IInventory> PurchaseItemAsync(ICatalogItem _item, string _currencyCode, int _amount, string? _catalogVersion = null,
        CancellationToken _cancellationToken = default);

    Task<IInventory> GrantItemAsync(ICatalogItem _item, int _amount, CancellationToken _cancellationToken = default);

    Task<IInventory> RevokeItemAsync(IInventoryItem? _item, int _amount, CancellationToken _cancellationToken = default);

    Task<IInventory> RevokeItemsAsync(IEnumerable<ItemInventoryQuantity>? _items, CancellationToken _cancellationToken = default);

    Task<IInventory> GrantVirtualCurrencyAsync(string _currencyCode, int _amount, CancellationToken _cancellationToken = default);

    Task<IInventory> SubtractVirtualCurrencyAsync(string _currencyCode, int _amount, CancellationToken _cancellationToken = default);
}

/// <summary>Something that the server can give or sell.</summary>
public interface ICatalogItem
{
    string ItemId { get; }
    string ItemClass { get; }

    /// <summary>Timed items of one group share their time.</summary>
    string? UsagePeriodGroup { get; }

    /// <summary>Whether all that a player has of it are one instance with a count.</summary>
    bool Stacks { get; }

    bool Consumable { get; }
    TimeSpan? UsagePeriod { get; }
    IReadOnlyDictionary<string, JToken> CustomData { get; }

    /// <summary>By currency code; null for what has no price.</summary>
    IReadOnlyDictionary<string, uint>? VirtualCurrencyPrices { get; }

    IReadOnlyList<BundledItem> BundleItems { get; }
    IReadOnlyList<BundledItem> BundleCurrencies { get; }

    /// <summary>Changes one key of <see cref="CustomData"/> until the overrides are reset; null removes it.</summary>
    void OverwriteCustomData(string _key, JToken? _token);

    void ResetCustomDataOverrides();
}

/// <summary>What the player has at one moment. It never changes.</summary>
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

/// <summary>So much of an item or a currency in a bundle.</summary>
public record struct BundledItem(string Id, int Quantity);

/// <summary>So much of an instance that the player has.</summary>
public record struct ItemInventoryQuantity(int Count, IInventoryItem Item);
