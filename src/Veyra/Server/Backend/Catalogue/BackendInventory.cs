using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>An immutable snapshot of what a player owned. Every change creates a new one.</summary>
public sealed class BackendInventory(IReadOnlyList<IInventoryItem> items, IReadOnlyDictionary<string, int> virtualCurrency) : IInventory
{
    public BackendInventory(InventoryResult record)
        : this([.. (record.Inventory ?? []).Select(item => new BackendInventoryItem(item))], record.VirtualCurrency ?? [])
    {
    }

    public IReadOnlyList<IInventoryItem> Items { get; } = items;
    public IReadOnlyDictionary<string, int> VirtualCurrency { get; } = virtualCurrency;
}

public sealed class BackendInventoryItem(ItemInstance record) : IInventoryItem
{
    public string ItemId { get; } = record.ItemId ?? "";
    public string ItemClass { get; } = record.ItemClass ?? "";
    public string ItemInstanceId { get; } = record.ItemInstanceId ?? "";
    public int Count { get; } = record.RemainingUses ?? 1;
    public DateTime? Expires { get; } = record.Expiration;
    public DateTime? CreationDate { get; } = record.PurchaseDate;

    public IReadOnlyDictionary<string, JToken> CustomData { get; } =
        (record.CustomData ?? []).ToDictionary(entry => entry.Key, entry => Wire.Parse(entry.Value));

    /// <summary>The record from which to make a copy of the item, or a modified one.</summary>
    public static ItemInstance ToItemInstance(IInventoryItem item) => new()
    {
        ItemId = item.ItemId,
        ItemInstanceId = item.ItemInstanceId,
        ItemClass = item.ItemClass,
        RemainingUses = item.Count,
        Expiration = item.Expires,
        PurchaseDate = item.CreationDate,
        CustomData = item.CustomData.ToDictionary(entry => entry.Key, entry => entry.Value.ToText()),
    };
}
