using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>What a player owned at one moment. It never changes: whatever happens makes a new one.</summary>
public sealed class BackendInventory(IReadOnlyList<IInventoryItem> _items, IReadOnlyDictionary<string, int> _virtualCurrency) : IInventory
{
    public BackendInventory(InventoryResult _record)
        : this([.. (_record.Inventory ?? []).Select(item => new BackendInventoryItem(item))], _record.VirtualCurrency ?? [])
    {
    }

    public IReadOnlyList<IInventoryItem> Items { get; } = _items;
    public IReadOnlyDictionary<string, int> VirtualCurrency { get; } = _virtualCurrency;
}

public sealed class BackendInventoryItem(ItemInstance _record) : IInventoryItem
{
    public string ItemId { get; } = _record.ItemId ?? "";
    public string ItemClass { get; } = _record.ItemClass ?? "";
    public string ItemInstanceId { get; } = _record.ItemInstanceId ?? "";
    public int Count { get; } = _record.RemainingUses ?? 1;
    public DateTime? Expires { get; } = _record.Expiration;
    public DateTime? CreationDate { get; } = _record.PurchaseDate;

    public IReadOnlyDictionary<string, JToken> CustomData { get; } =
        (_record.CustomData ?? []).ToDictionary(entry => entry.Key, entry => Wire.Parse(entry.Value));

    /// <summary>The record from which an equal item can be made, or a changed one.</summary>
    public static ItemInstance ToItemInstance(IInventoryItem _item) => new()
    {
        ItemId = _item.ItemId,
        ItemInstanceId = _item.ItemInstanceId,
        ItemClass = _item.ItemClass,
        RemainingUses = _item.Count,
        Expiration = _item.Expires,
        PurchaseDate = _item.CreationDate,
        CustomData = _item.CustomData.ToDictionary(entry => entry.Key, entry => entry.Value.ToText()),
    };
}
