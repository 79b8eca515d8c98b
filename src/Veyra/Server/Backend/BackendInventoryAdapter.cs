using Backend.Client;
using Backend.Transport;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

/// <summary>Catalogue, items and currencies. It creates inventories; the player's record decides which one is current.</summary>
public sealed class BackendInventoryAdapter(BackendServerAdapter serverAdapter) : IInventoryInterface
{
    static ClientAPI Client => BackendServerAdapter.ClientAPI;

    static IVeyraUser Player => Service.Get<IServerService>().User;

    public IInventory ParseInventory(JToken json) => new BackendInventory(json.ToObject<InventoryResult>(Wire.Serializer)!);

    public async Task<IReadOnlyList<ICatalogItem>> GetCatalogAsync(string? catalogVersion, CancellationToken cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var records = Verified(await Client.GetCatalogAsync(OrSelected(catalogVersion))).Catalog;
        return [.. records.Select(record => new BackendCatalogItem(record))];
    }

    /// <param name="updatedCurrencies">New balances, not differences.</param>
    /// <param name="removedItems">Instance ids.</param>
    public IInventory ApplyChangesToInventory(IInventory? currentInventory, Dictionary<string, int>? updatedCurrencies,
        List<JObject>? updatedItems, HashSet<string>? removedItems)
    {
        var server = Service.Get<IServerService>();
        if (currentInventory is null) throw new InvalidOperationException("Current inventory is null");
        var kept = currentInventory.Items.Where(item => removedItems?.Contains(item.ItemInstanceId) != true);
        var merge = new InventoryMerge(kept, itemId => server.GetCatalogItemLocal(itemId));
        foreach (var change in updatedItems?.OfType<JObject>() ?? []) merge.Apply(change.ToObject<ItemInstance>(Wire.Serializer)!);

        var balances = new Dictionary<string, int>(currentInventory.VirtualCurrency);
        foreach (var (code, balance) in updatedCurrencies ?? []) balances[code] = balance;
        return new BackendInventory(merge.Items, balances);
    }

    public async Task<IInventory> GetInventoryAsync(CancellationToken cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        while (true)
        {
            var known = Player.Inventory;
            var fetched = Verified(await Client.GetInventoryAsync());
            // If a purchase or a prize has arrived in the meantime, this answer would undo it.
            if (Player.Inventory == known) return new BackendInventory(fetched);
        }
    }

    /// <param name="amount">How many; the server knows the price.</param>
    public async Task<IInventory> PurchaseItemAsync(
        ICatalogItem item, string currencyCode, int amount, string? catalogVersion, CancellationToken cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var arguments = new Dictionary<string, object?>
        {
            ["itemId"] = item.ItemId,
            ["currencyCode"] = currencyCode,
            ["amount"] = amount,
            ["catalogVersion"] = OrSelected(catalogVersion),
            ["modifierIndex"] = serverAdapter.SCPurchasableModifierIndex,
        };
        await Player.RunGenericUpdateServerScript("Standard-PurchaseItem", arguments, cancellationToken);
        return Player.Inventory!;
    }

    /// <summary>Always refused: a game that could ask for items could ask for any. They come with a win, a claim or a purchase.</summary>
    public Task<IInventory> GrantItemAsync(ICatalogItem item, int amount, CancellationToken cancellationToken) =>
        throw new NotImplementedException("Only the server's functions grant items.");

    public Task<IInventory> RevokeItemAsync(IInventoryItem? item, int amount, CancellationToken cancellationToken) =>
        RevokeItemsAsync(item is null ? [] : [new() { Item = item, Count = amount }], cancellationToken);

    /// <summary>The answer says what is left. If that took another call, its failure would cause all of this to be repeated.</summary>
    public async Task<IInventory> RevokeItemsAsync(IEnumerable<ItemInventoryQuantity>? revoked, CancellationToken cancellationToken)
    {
        var items = (revoked ?? []).Select(entry => new { count = entry.Count, itemInstanceId = entry.Item.ItemInstanceId }).ToList();
        if (!items.Exists(entry => entry.count > 0)) return await GetInventoryAsync(cancellationToken);
        await serverAdapter.VerifyLoggedIn();
        await Player.RunGenericUpdateServerScript("Standard-RevokeItems", new() { ["items"] = items }, cancellationToken);
        return Player.Inventory!;
    }

    /// <summary>The server accepts this only from developers.</summary>
    public async Task<IInventory> GrantVirtualCurrencyAsync(string currencyCode, int amount, CancellationToken cancellationToken)
    {
        await Change(() => Client.AddCurrencyAsync(currencyCode, amount), cancellationToken);
        return await GetInventoryAsync(cancellationToken);
    }

    /// <summary>Always refused: currency is deducted in the same transaction that delivers the purchase.</summary>
    public Task<IInventory> SubtractVirtualCurrencyAsync(string currencyCode, int amount, CancellationToken cancellationToken) =>
        throw new NotImplementedException("Only the server's functions take money.");

    /// <summary>A change that is cancelled while it is under way may still have been made.</summary>
    async Task Change(Func<Task<ApiAnswer<Done>>> call, CancellationToken cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var answer = await call();
        if (cancellationToken.IsCancellationRequested) throw new InvalidOperationException("Operation canceled");
        Verified(answer);
    }

    string OrSelected(string? catalogVersion) => string.IsNullOrEmpty(catalogVersion) ? serverAdapter.CatalogVersion : catalogVersion;
}
