using Backend.Client;
using Backend.Transport;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

/// <summary>Catalogue, items and money. It makes inventories; which of them is the player's is up to the player's record.</summary>
public sealed class BackendInventoryAdapter(BackendServerAdapter serverAdapter) : IInventoryInterface
{
    static ClientAPI Client => BackendServerAdapter.ClientAPI;

    static IVeyraUser Player => Service.Get<IServerService>().User;

    public IInventory ParseInventory(JToken _json) => new BackendInventory(_json.ToObject<InventoryResult>(Wire.Serializer)!);

    public async Task<IReadOnlyList<ICatalogItem>> GetCatalogAsync(string? _catalogVersion, CancellationToken _cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var records = Verified(await Client.GetCatalogAsync(OrSelected(_catalogVersion))).Catalog;
        return [.. records.Select(record => new BackendCatalogItem(record))];
    }

    /// <param name="_updatedCurrencies">New balances, not differences.</param>
    /// <param name="_removedItems">Ids of instances.</param>
    public IInventory ApplyChangesToInventory(IInventory? _currentInventory, Dictionary<string, int>? _updatedCurrencies,
        List<JObject>? _updatedItems, HashSet<string>? _removedItems)
    {
        var server = Service.Get<IServerService>();
        if (_currentInventory is null) throw new InvalidOperationException("Current inventory is null");
        var kept = _currentInventory.Items.Where(item => _removedItems?.Contains(item.ItemInstanceId) != true);
        var merge = new InventoryMerge(kept, itemId => server.GetCatalogItemLocal(itemId));
        foreach (var change in _updatedItems?.OfType<JObject>() ?? []) merge.Apply(change.ToObject<ItemInstance>(Wire.Serializer)!);

        var balances = new Dictionary<string, int>(_currentInventory.VirtualCurrency);
        foreach (var (code, balance) in _updatedCurrencies ?? []) balances[code] = balance;
        return new BackendInventory(merge.Items, balances);
    }

    public async Task<IInventory> GetInventoryAsync(CancellationToken _cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        while (true)
        {
            var known = Player.Inventory;
            var fetched = Verified(await Client.GetInventoryAsync());
            // An answer that a purchase or a prize has overtaken would take it back.
            if (Player.Inventory == known) return new BackendInventory(fetched);
        }
    }

    /// <param name="_amount">How many; the server knows the price.</param>
    public async Task<IInventory> PurchaseItemAsync(
        ICatalogItem _item, string _currencyCode, int _amount, string? _catalogVersion, CancellationToken _cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var arguments = new Dictionary<string, object?>
        {
            ["itemId"] = _item.ItemId,
            ["currencyCode"] = _currencyCode,
            ["amount"] = _amount,
            ["catalogVersion"] = OrSelected(_catalogVersion),
            ["modifierIndex"] = serverAdapter.SCPurchasableModifierIndex,
        };
        await Player.RunGenericUpdateServerScript("Standard-PurchaseItem", arguments, _cancellationToken);
        return Player.Inventory!;
    }

    /// <summary>Always refused: a game that could ask for items could ask for any. They come with a win, a claim or a purchase.</summary>
    public Task<IInventory> GrantItemAsync(ICatalogItem _item, int _amount, CancellationToken _cancellationToken) =>
        throw new NotImplementedException("Only the server's functions grant items.");

    public Task<IInventory> RevokeItemAsync(IInventoryItem? _item, int _amount, CancellationToken _cancellationToken) =>
        RevokeItemsAsync(_item is null ? [] : [new() { Item = _item, Count = _amount }], _cancellationToken);

    /// <summary>The answer says what is left. Were that asked for in a further call, its failure would have all this repeated.</summary>
    public async Task<IInventory> RevokeItemsAsync(IEnumerable<ItemInventoryQuantity>? _items, CancellationToken _cancellationToken)
    {
        var items = (_items ?? []).Select(entry => new { count = entry.Count, itemInstanceId = entry.Item.ItemInstanceId }).ToList();
        if (!items.Exists(entry => entry.count > 0)) return await GetInventoryAsync(_cancellationToken);
        await serverAdapter.VerifyLoggedIn();
        await Player.RunGenericUpdateServerScript("Standard-RevokeItems", new() { ["items"] = items }, _cancellationToken);
        return Player.Inventory!;
    }

    /// <summary>The server takes this from developers alone.</summary>
    public async Task<IInventory> GrantVirtualCurrencyAsync(string _currencyCode, int _amount, CancellationToken _cancellationToken)
    {
        await Change(() => Client.AddCurrencyAsync(_currencyCode, _amount), _cancellationToken);
        return await GetInventoryAsync(_cancellationToken);
    }

    /// <summary>Always refused: money is taken in the one transaction that hands over what it buys.</summary>
    public Task<IInventory> SubtractVirtualCurrencyAsync(string _currencyCode, int _amount, CancellationToken _cancellationToken) =>
        throw new NotImplementedException("Only the server's functions take money.");

    /// <summary>A change that is cancelled while it is under way may still have been made.</summary>
    async Task Change(Func<Task<ApiAnswer<Done>>> _call, CancellationToken _cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var answer = await _call();
        if (_cancellationToken.IsCancellationRequested) throw new InvalidOperationException("Operation canceled");
        Verified(answer);
    }

    string OrSelected(string? _catalogVersion) => string.IsNullOrEmpty(_catalogVersion) ? serverAdapter.CatalogVersion : _catalogVersion;
}
