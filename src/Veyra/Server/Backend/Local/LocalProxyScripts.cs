using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>
/// Cloud functions for a back end that is made of <see cref="LocalServerData"/>: each takes the arguments of its namesake on the server,
/// and works through the inventory interface. Negative amounts and overdrafts are refused; steps before a failure stay done.
/// </summary>
public sealed class LocalProxyScripts : SettingsAsset
{
    /// <summary>That of the active back end unless set. It has to be one that can grant items and subtract money.</summary>
    [NotAuthored] public IInventoryInterface Inventory { get => field ?? Service.Get<IServerService>().Server.Inventory; set; }

    static UserCoreData CoreData => ServerService.User.CoreData;

    public async Task<JObject> PurchaseItem(JObject _args)
    {
        var item = (await Inventory.GetCatalogAsync()).First(one => one.ItemId == Text(_args, "itemId"));
        string currency = Text(_args, "currencyCode");
        int amount = Number(_args, "amount");
        await Charge(currency, checked((int)(item.VirtualCurrencyPrices![currency] * amount)));
        await Inventory.GrantItemAsync(item, amount);
        return [];
    }

    public async Task<JObject> RevokeItems(JObject _args)
    {
        var owned = (await Inventory.GetInventoryAsync()).Items;
        foreach (var entry in Argument(_args, "items").Children<JObject>())
        {
            var item = owned.First(one => one.ItemInstanceId == Text(entry, "itemInstanceId"));
            await Inventory.RevokeItemAsync(item, Number(entry, "count"));
        }
        return [];
    }

    public Task<JObject> StartTask(JObject _args) => Charge(Currency.StarsCode, Number(_args, "cost"));

    public Task<JObject> PurchasePremiumChoice(JObject _args) => Charge(Currency.StarsCode, Number(_args, "cost"));

    public async Task<JObject> CompleteMatch3Level(JObject _args)
    {
        int coins = Number(_args, "CoinsEarned");
        bool addLife = (bool)Argument(_args, "AddLife");
        await Inventory.GrantVirtualCurrencyAsync(Currency.StarsCode, 1);
        CoreData.TotalStarsEarned++;
        CoreData.ProgressToNextLevel();
        if (addLife) CoreData.Lives.AddExtraLives(1);
        if (coins > 0) await Inventory.GrantVirtualCurrencyAsync(Currency.CoinsCode, coins);
        CoreData.TotalCoinsEarned += coins;
        return await SaveCoreData();
    }

    public Task<JObject> ContinueLevel(JObject _args)
    {
        var costs = VeyraServerSettings.Settings.Match3Settings.ContinueCosts;
        return Charge(Currency.CoinTokensCode, costs[Math.Min(Number(_args, "continueCount"), costs.Count - 1)].ContinueCost);
    }

    public async Task<JObject> RechargeLives(JObject _args)
    {
        await Charge(Currency.CoinTokensCode, VeyraServerSettings.Settings.LivesSettings.RechargeLivesCost);
        CoreData.Lives.ResetLives();
        return await SaveCoreData();
    }

    public async Task<JObject> DebugGrantCurrency(JObject _args)
    {
        await Inventory.GrantVirtualCurrencyAsync(Text(_args, "currencyCode"), Number(_args, "amount"));
        return [];
    }

    public async Task<JObject> DebugGrantItem(JObject _args)
    {
        await Grant(_args, _args.ContainsKey("amount") ? Number(_args, "amount") : 1);
        return [];
    }

    public Task<JObject> NewUserSetup(JObject _args) => Task.FromResult(new JObject());

    public async Task<JObject> GrantFTUEItem(JObject _args)
    {
        await Grant(_args, 1);
        return JObject.FromObject(await Inventory.GetInventoryAsync());
    }

    Task<IInventory> Grant(JObject _args, int _amount) =>
        Inventory.GrantItemAsync(ServerService.GetCatalogItemForce(Text(_args, "itemId")), _amount);

    async Task<JObject> Charge(string _currency, int _price)
    {
        int balance = (await Inventory.GetInventoryAsync()).VirtualCurrency.GetValueOrDefault(_currency);
        if (_price > balance) throw new InvalidOperationException($"A price of {_price} {_currency} is more than the player's {balance}.");
        await Inventory.SubtractVirtualCurrencyAsync(_currency, _price);
        return [];
    }

    async Task<JObject> SaveCoreData()
    {
        await AsyncCall.TrySaveProgress(() => ServerService.User.SaveCoreDataAsync("proxy script"), AsyncCall.LoadingScreenType.None);
        return JObject.FromObject(new { inventory = await Inventory.GetInventoryAsync(), coreData = CoreData });
    }

    static JToken Argument(JObject _args, string _name) =>
        _args[_name] ?? throw new ArgumentException($"The argument \"{_name}\" is missing.");

    static string Text(JObject _args, string _name) => (string)Argument(_args, _name)!;

    static int Number(JObject _args, string _name) =>
        (int)Argument(_args, _name) is >= 0 and var number ? number : throw new ArgumentException($"The argument \"{_name}\" is negative.");
}
