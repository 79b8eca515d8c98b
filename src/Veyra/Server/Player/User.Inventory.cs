using Larkspur.Events;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Server;

// Items and money. Every new inventory is announced, with what was gained and spent.
public sealed partial class User
{
    static readonly string[] announcedCurrencies = [Currency.CoinsCode, Currency.CoinTokensCode, Currency.StarsCode];

    IInventory KnownInventory => Inventory ?? throw new InvalidOperationException("User inventory has not been initialised");

    public bool OwnsItem(ICatalogItem? catalogItem) => catalogItem != null && OwnsItem(catalogItem.ItemId);

    public bool OwnsItem(string itemId, bool includeABVariants = false)
    {
        var items = KnownInventory.Items;
        for (int i = 0; i < items.Count; i++)
            if (includeABVariants ? ServerService.IsItemABVariantOfBundle(items[i].ItemId, itemId) : items[i].ItemId == itemId) return true;
        return false;
    }

    public async Task<IInventory> FetchInventory(CancellationToken cancellationToken = default) =>
        ReplaceInventory(await server.Inventory.GetInventoryAsync(cancellationToken));

    /// <summary>After a failure, it is unknown what the server has done, so this asks it, without bothering the player.</summary>
    public void FetchInventoryOnError() => AsyncCall.Try(FetchInventory(), false, AsyncCall.LoadingScreenType.None, false).Forget();

    /// <param name="currencyCode">By default, the first in which the item has a price.</param>
    /// <param name="amount">How many.</param>
    public async Task<IInventory> PurchaseItemAsync(ICatalogItem item, string? currencyCode = null, int amount = 1,
        CancellationToken cancellationToken = default)
    {
        string code = !string.IsNullOrEmpty(currencyCode) ? currencyCode
            : item.VirtualCurrencyPrices?.Keys.FirstOrDefault() ?? throw new InvalidOperationException($"{item.ItemId} has no price.");
        var purchase = await AsyncCall.TryAllowRetry(
            () => server.Inventory.PurchaseItemAsync(item, code, amount, null, cancellationToken),
            FailureTexts.NoConnectionTitle, FailureTexts.NoConnectionBody);
        return ReplaceInventory(purchase.Result!);
    }

    public async Task<IInventory> RevokeItem(IInventoryItem item, int amount = 1, CancellationToken cancellationToken = default)
    {
        var revoke = await AsyncCall.TryAllowRetry(() => server.Inventory.RevokeItemAsync(item, amount, cancellationToken),
            FailureTexts.ServerSilent, FailureTexts.NotReached);
        return ReplaceInventory(revoke.Result!);
    }

    /// <summary>Shows nothing and doesn't retry: that is left to the caller.</summary>
    public async Task<IInventory> RevokeItemsAsync(IEnumerable<ItemInventoryQuantity> items,
        CancellationToken cancellationToken = default) =>
        ReplaceInventory(await server.Inventory.RevokeItemsAsync(items, cancellationToken));

    /// <summary>Takes one use from each instance of an item.</summary>
    public async Task RevokeAllOfItemAsync(string itemId, CancellationToken cancellationToken = default)
    {
        if (Inventory is null) return;
        var instances = Inventory.Items.Where(item => item.ItemId == itemId);
        await RevokeItemsAsync([.. instances.Select(item => new ItemInventoryQuantity(1, item))], cancellationToken);
    }

    public async Task<IInventory> Debug_RemoveVirtualCurrencyAsync(string currencyCode, int amount,
        CancellationToken cancellationToken = default)
    {
        Dictionary<string, object?> args = new() { ["currencyCode"] = currencyCode, ["amount"] = amount };
        await RunGenericUpdateServerScript("Standard-DebugRemoveCurrency", args, cancellationToken);
        return KnownInventory;
    }

    /// <summary>Applies the "inventoryChanges" of an answer. If they don't fit, the whole inventory is reloaded.</summary>
    public void UpdateInventoryChanges(JToken token)
    {
        try
        {
            Dictionary<string, int> balances = [];
            foreach (var (code, change) in token["virtualCurrencyChanges"] as JObject ?? [])
                if (change is JObject) balances[code] = (int?)change["Balance"] ?? 0;
            var items = token["itemChanges"] is JArray changes ? ReadItemChanges(changes, balances) : null;
            var removed = (token["removedItems"] as JArray)?.Select(id => $"{id}").Where(id => id != "").ToHashSet();
            ReplaceInventory(server.Inventory.ApplyChangesToInventory(Inventory, balances, items, removed));
        }
        catch (Exception)
        {
            FetchInventoryOnError();
            throw;
        }
    }

    /// <param name="balances">Receives the currencies contained in granted bundles.</param>
    List<JObject> ReadItemChanges(JArray changes, Dictionary<string, int> balances)
    {
        List<JObject> items = [.. changes.OfType<JObject>()];
        Dictionary<string, string> itemOfInstance = [];
        foreach (var item in Inventory?.Items ?? []) itemOfInstance.TryAdd(item.ItemInstanceId, item.ItemId);
        foreach (var change in items)
        {
            string itemId = (string?)change["ItemId"] ?? "", instanceId = (string?)change["ItemInstanceId"] ?? "";
            if ((bool?)change["Result"] == false)
                throw new InvalidOperationException(
                    $"Cloudscript failed to grant item with ID \"{itemId}\", it may be missing from the catalog!");
            var catalogItem = ServerService.GetCatalogItem(itemId != "" ? itemId : itemOfInstance.GetValueOrDefault(instanceId))
                ?? throw new InvalidOperationException($"Cannot find catalog item for item: \"{itemId}\"");
            int granted = (int?)change["UsesIncrementedBy"] ?? 1;
            foreach (var (code, quantity) in catalogItem.BundleCurrencies)
                balances[code] = balances.GetValueOrDefault(code, Currency.GetCurrencyAmount(code)) + quantity * granted;
            if (itemId != "" && instanceId != "") itemOfInstance.TryAdd(instanceId, itemId);
        }
        return items;
    }

    /// <summary>Takes only the balances from an inventory. A currency that it doesn't list stays unchanged.</summary>
    void UpdateBalances(JToken token)
    {
        var balances = new Dictionary<string, int>(server.Inventory.ParseInventory(token).VirtualCurrency);
        ReplaceInventory(server.Inventory.ApplyChangesToInventory(Inventory, balances, null, null));
    }

    IInventory ReplaceInventory(IInventory inventory)
    {
        if (Inventory is { } old)
        {
            foreach (string code in announcedCurrencies)
            {
                int change = inventory.VirtualCurrency.GetValueOrDefault(code) - old.VirtualCurrency.GetValueOrDefault(code);
                if (change > 0) MoneyOnItsWay.Receive(code, change);
                if (change > 0) EventManager.Fire(this, new CurrencyReceivedEvent { CurrencyCode = code, Amount = change });
                if (change < 0) EventManager.Fire(this, new CurrencySpentEvent { CurrencyCode = code, Amount = -change });
            }
        }
        Inventory = inventory;
        EventManager.Fire(this, new UserDataUpdatedEvent());
        return inventory;
    }
}
