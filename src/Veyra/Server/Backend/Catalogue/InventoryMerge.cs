using Backend.Client;

namespace Veyra.Server;

/// <summary>Works the item changes that a cloud function reports into a copy of the player's items.</summary>
sealed class InventoryMerge
{
    readonly OrderedDictionary<string, List<IInventoryItem>> itemsById = [];
    readonly Dictionary<string, string> idsByInstance = [];
    readonly Func<string, ICatalogItem?> findInCatalog;

    public InventoryMerge(IEnumerable<IInventoryItem> _items, Func<string, ICatalogItem?> _findInCatalog)
    {
        findInCatalog = _findInCatalog;
        foreach (var item in _items) Append(item);
    }

    public IReadOnlyList<IInventoryItem> Items => [.. itemsById.Values.SelectMany(instances => instances)];

    /// <summary>A change that names its item is a grant; one that names only its instance is a consumption.</summary>
    public void Apply(ItemInstance _change)
    {
        bool isGrant = !string.IsNullOrEmpty(_change.ItemId);
        string itemId = (isGrant ? _change.ItemId : idsByInstance.GetValueOrDefault(_change.ItemInstanceId ?? ""))
            ?? throw new InvalidOperationException("Local itemID could not be found for modified item instance!");
        var item = findInCatalog(itemId) ?? throw new InvalidOperationException($"Catalog item not found for item: {itemId}");
        if (item.Consumable && !string.IsNullOrEmpty(item.UsagePeriodGroup)) MoveExpiry(item.UsagePeriodGroup, _change.Expiration);
        if (isGrant) Grant(item, _change);
        else Consume(item, _change);
    }

    /// <summary>Timed items of one group all end together.</summary>
    void MoveExpiry(string _group, DateTime? _expiry)
    {
        foreach (var (itemId, instances) in itemsById)
        {
            if (findInCatalog(itemId)?.UsagePeriodGroup != _group) continue;
            for (int i = 0; i < instances.Count; i++)
                instances[i] = new BackendInventoryItem(BackendInventoryItem.ToItemInstance(instances[i]) with { Expiration = _expiry });
        }
    }

    void Grant(ICatalogItem _item, ItemInstance _change)
    {
        if (!_item.Stacks || itemsById.GetValueOrDefault(_item.ItemId) is not [_, ..] instances) Append(new BackendInventoryItem(_change));
        else if (instances.Count > 1) throw SeveralStacks(_item.ItemId);
        else SetUses(instances, _change.RemainingUses);
    }

    void Consume(ICatalogItem _item, ItemInstance _change)
    {
        if (itemsById.GetValueOrDefault(_item.ItemId) is not [var stack, ..] instances)
            throw new InvalidOperationException("Local item could not be found for consumed item instance!");
        if (!_item.Stacks) throw new InvalidOperationException("Consuming non-stackable item!");
        if (stack.ItemInstanceId != _change.ItemInstanceId) throw new InvalidOperationException("Modifying invalid item instance ID!");
        SetUses(instances, _change.RemainingUses);
    }

    /// <param name="_uses">The new total. A stack without any is gone.</param>
    void SetUses(List<IInventoryItem> _instances, int? _uses)
    {
        var stack = _instances[0];
        if (_uses > 0)
        {
            _instances[0] = new BackendInventoryItem(BackendInventoryItem.ToItemInstance(stack) with { RemainingUses = _uses });
            return;
        }
        if (_instances.Count > 1) throw SeveralStacks(stack.ItemId);
        _instances.Clear();
        idsByInstance.Remove(stack.ItemInstanceId);
    }

    void Append(IInventoryItem _item)
    {
        if (!itemsById.TryGetValue(_item.ItemId, out var instances)) itemsById.Add(_item.ItemId, instances = []);
        instances.Add(_item);
        idsByInstance[_item.ItemInstanceId] = _item.ItemId;
    }

    static InvalidOperationException SeveralStacks(string _itemId) => new($"Unexpected item instances found for item {_itemId}");
}
