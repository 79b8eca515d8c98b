using Backend.Client;

namespace Veyra.Server;

/// <summary>Applies the item changes reported by a cloud function to a copy of the player's items.</summary>
sealed class InventoryMerge
{
    readonly OrderedDictionary<string, List<IInventoryItem>> itemsById = [];
    readonly Dictionary<string, string> idsByInstance = [];
    readonly Func<string, ICatalogItem?> findInCatalog;

    public InventoryMerge(IEnumerable<IInventoryItem> items, Func<string, ICatalogItem?> findInCatalog)
    {
        this.findInCatalog = findInCatalog;
        foreach (var item in items) Append(item);
    }

    public IReadOnlyList<IInventoryItem> Items => [.. itemsById.Values.SelectMany(instances => instances)];

    /// <summary>A change with an item id is a grant; one with only an instance id is a consumption.</summary>
    public void Apply(ItemInstance change)
    {
        bool isGrant = !string.IsNullOrEmpty(change.ItemId);
        string itemId = (isGrant ? change.ItemId : idsByInstance.GetValueOrDefault(change.ItemInstanceId ?? ""))
            ?? throw new InvalidOperationException("Local itemID could not be found for modified item instance!");
        var item = findInCatalog(itemId) ?? throw new InvalidOperationException($"Catalog item not found for item: {itemId}");
        if (item.Consumable && !string.IsNullOrEmpty(item.UsagePeriodGroup)) MoveExpiry(item.UsagePeriodGroup, change.Expiration);
        if (isGrant) Grant(item, change);
        else Consume(item, change);
    }

    /// <summary>All timed items of a group expire together.</summary>
    void MoveExpiry(string group, DateTime? expiry)
    {
        foreach (var (itemId, instances) in itemsById)
        {
            if (findInCatalog(itemId)?.UsagePeriodGroup != group) continue;
            for (int i = 0; i < instances.Count; i++)
                instances[i] = new BackendInventoryItem(BackendInventoryItem.ToItemInstance(instances[i]) with { Expiration = expiry });
        }
    }

    void Grant(ICatalogItem item, ItemInstance change)
    {
        if (!item.Stacks || itemsById.GetValueOrDefault(item.ItemId) is not [_, ..] instances) Append(new BackendInventoryItem(change));
        else if (instances.Count > 1) throw SeveralStacks(item.ItemId);
        else SetUses(instances, change.RemainingUses);
    }

    void Consume(ICatalogItem item, ItemInstance change)
    {
        if (itemsById.GetValueOrDefault(item.ItemId) is not [var stack, ..] instances)
            throw new InvalidOperationException("Local item could not be found for consumed item instance!");
        if (!item.Stacks) throw new InvalidOperationException("Consuming non-stackable item!");
        if (stack.ItemInstanceId != change.ItemInstanceId) throw new InvalidOperationException("Modifying invalid item instance ID!");
        SetUses(instances, change.RemainingUses);
    }

    /// <param name="uses">The new total. A stack with none left is removed.</param>
    void SetUses(List<IInventoryItem> instances, int? uses)
    {
        var stack = instances[0];
        if (uses > 0)
        {
            instances[0] = new BackendInventoryItem(BackendInventoryItem.ToItemInstance(stack) with { RemainingUses = uses });
            return;
        }
        if (instances.Count > 1) throw SeveralStacks(stack.ItemId);
        instances.Clear();
        idsByInstance.Remove(stack.ItemInstanceId);
    }

    void Append(IInventoryItem item)
    {
        if (!itemsById.TryGetValue(item.ItemId, out var instances)) itemsById.Add(item.ItemId, instances = []);
        instances.Add(item);
        idsByInstance[item.ItemInstanceId] = item.ItemId;
    }

    static InvalidOperationException SeveralStacks(string itemId) => new($"Unexpected item instances found for item {itemId}");
}
