using Backend.Client;
using Newtonsoft.Json.Linq;
using Veyra.Server;

namespace Veyra.Tests.Adapters;

public sealed class InventoryMergeTests
{
    static readonly DateTime noon = new(2030, 1, 1, 12, 0, 0, DateTimeKind.Utc);

    static readonly BackendCatalogItem[] catalogue =
    [
        new(new() { ItemId = "bomb", IsStackable = true }),
        new(new() { ItemId = "hat" }),
        new(new() { ItemId = "hour", IsStackable = true, Consumable = new(UsagePeriod: 3600, UsagePeriodGroup: "time") }),
        new(new() { ItemId = "day", IsStackable = true, Consumable = new(UsagePeriod: 86400, UsagePeriodGroup: "time") }),
    ];

    /// <summary>Three bombs, a hat and an hour.</summary>
    static IReadOnlyList<IInventoryItem> Merge(params ItemInstance[] changes)
    {
        ItemInstance[] owned = [Change("bomb", "b", 3), Change("hat", "h", null), Change("hour", "t", 1) with { Expiration = noon }];
        var items = owned.Select(item => new BackendInventoryItem(item));
        var merge = new InventoryMerge(items, id => catalogue.FirstOrDefault(item => item.ItemId == id));
        foreach (var change in changes) merge.Apply(change);
        return merge.Items;
    }

    static ItemInstance Change(string? id, string instance, int? uses) =>
        new() { ItemId = id, ItemInstanceId = instance, RemainingUses = uses };

    [Theory]
    [InlineData("bomb", "other", 5, "b:5 h:1 t:1")]             // a total, on the existing instance
    [InlineData(null, "b", 2, "b:2 h:1 t:1")]
    [InlineData(null, "b", 0, "h:1 t:1")]
    [InlineData("hat", "h2", null, "b:3 h:1 h2:1 t:1")]
    public void Inventory_changes_add_update_and_remove_the_right_items(string? id, string instance, int? uses, string expected) =>
        Assert.Equal(expected, string.Join(' ', Merge(Change(id, instance, uses)).Select(item => $"{item.ItemInstanceId}:{item.Count}")));

    [Theory]
    [InlineData(null, "unknown", "Local itemID could not be found"), InlineData(null, "h", "Consuming non-stackable item!")]
    [InlineData("secret", "s", "Catalog item not found for item: secret")]
    public void An_impossible_inventory_change_throws_an_error(string? id, string instance, string message) =>
        Assert.StartsWith(message, Assert.Throws<InvalidOperationException>(() => Merge(Change(id, instance, 1))).Message);

    [Fact]
    public void Timed_items_of_a_group_end_together()
    {
        var items = Merge(Change("day", "d", 1) with { Expiration = noon.AddDays(1) });
        Assert.Equal([null, null, noon.AddDays(1), noon.AddDays(1)], items.Select(item => item.Expires));
    }

    [Fact]
    public void An_inventory_item_keeps_its_custom_data_when_copied()
    {
        var data = new Dictionary<string, string> { ["text"] = "\"2030-01-01T00:00:00+02:00\"", ["list"] = "[1,true]" };
        var item = new BackendInventoryItem(new() { CustomData = data });
        var copy = new BackendInventoryItem(BackendInventoryItem.ToItemInstance(item));
        Assert.Equal("2030-01-01T00:00:00+02:00", (string?)copy.CustomData["text"]);
        Assert.True(JToken.DeepEquals(new JArray(1, true), copy.CustomData["list"]));
    }
}
