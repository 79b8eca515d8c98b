using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>
/// Cloud functions for a back end built from <see cref="LocalServerData"/>: each takes the same arguments as its namesake on the server,
/// and uses the inventory interface. Negative amounts and overdrafts are refused; steps before a failure aren't undone.
/// </summary>
public sealed class LocalProxyScripts : SettingsAsset
{
    /// <summary>The active back end's unless set. It must be able to grant items and subtract money.</summary>
    [NotAuthored] public IInventoryInterface Inventory { get => field ?? Service.Get<IServerService>().Server.Inventory; set; }

    static UserCoreData CoreData => ServerService.User.CoreData;

    public async Task<JObject> PurchaseItem(JObject args)
    {
        var item = (await Inventory.GetCatalogAsync()).First(one => one.ItemId == Text(args, "itemId"));
        string currency = Text(args, "currencyCode");
        int amount = Number(args, "amount");
        await Charge(currency, checked((int)(item.VirtualCurrencyPrices![currency] * amount)));
        await Inventory.GrantItemAsync(item, amount);
        return [];
    }

    public async Task<JObject> RevokeItems(JObject args)
    {
        var owned = (await Inventory.GetInventoryAsync()).Items;
        foreach (var entry in Argument(args, "items").Children<JObject>())
        {
            var item = owned.First(one => one.ItemInstanceId == Text(entry, "itemInstanceId"));
            await Inventory.RevokeItemAsync(item, Number(entry, "count"));
        }
        return [];
    }

    public Task<JObject> StartTask(JObject args) => Charge(Currency.StarsCode, Number(args, "cost"));

    public Task<JObject> PurchasePremiumChoice(JObject args) => Charge(Currency.StarsCode, Number(args, "cost"));

    public async Task<JObject> CompleteMatch3Level(JObject args)
    {
        int coins = Number(args, "CoinsEarned");
        bool addLife = (bool)Argument(args, "AddLife");
        await Inventory.GrantVirtualCurrencyAsync(Currency.StarsCode, 1);
        CoreData.TotalStarsEarned++;
        CoreData.ProgressToNextLevel();
        if (addLife) CoreData.Lives.AddExtraLives(1);
        if (coins > 0) await Inventory.GrantVirtualCurrencyAsync(Currency.CoinsCode, coins);
        CoreData.TotalCoinsEarned += coins;
        return await SaveCoreData();
    }

    public Task<JObject> ContinueLevel(JObject args)
    {
        var costs = VeyraServerSettings.Settings.Match3Settings.ContinueCosts;
        return Charge(Currency.CoinTokensCode, costs[Math.Min(Number(args, "continueCount"), costs.Count - 1)].ContinueCost);
    }

    public async Task<JObject> RechargeLives(JObject args)
    {
        await Charge(Currency.CoinTokensCode, VeyraServerSettings.Settings.LivesSettings.RechargeLivesCost);
        CoreData.Lives.ResetLives();
        return await SaveCoreData();
    }

    public async Task<JObject> DebugGrantCurrency(JObject args)
    {
        await Inventory.GrantVirtualCurrencyAsync(Text(args, "currencyCode"), Number(args, "amount"));
        return [];
    }

    public async Task<JObject> DebugGrantItem(JObject args)
    {
        await Grant(args, args.ContainsKey("amount") ? Number(args, "amount") : 1);
        return [];
    }

    public Task<JObject> NewUserSetup(JObject args) => Task.FromResult(new JObject());

    public async Task<JObject> GrantFTUEItem(JObject args)
    {
        await Grant(args, 1);
        return JObject.FromObject(await Inventory.GetInventoryAsync());
    }

    Task<IInventory> Grant(JObject args, int amount) =>
        Inventory.GrantItemAsync(ServerService.GetCatalogItemForce(Text(args, "itemId")), amount);

    async Task<JObject> Charge(string currency, int price)
    {
        int balance = (await Inventory.GetInventoryAsync()).VirtualCurrency.GetValueOrDefault(currency);
        if (price > balance) throw new InvalidOperationException($"A price of {price} {currency} is more than the player's {balance}.");
        await Inventory.SubtractVirtualCurrencyAsync(currency, price);
        return [];
    }

    async Task<JObject> SaveCoreData()
    {
        await AsyncCall.TrySaveProgress(() => ServerService.User.SaveCoreDataAsync("proxy script"), AsyncCall.LoadingScreenType.None);
        return JObject.FromObject(new { inventory = await Inventory.GetInventoryAsync(), coreData = CoreData });
    }

    static JToken Argument(JObject args, string name) => args[name] ?? throw new ArgumentException($"The argument \"{name}\" is missing.");

    static string Text(JObject args, string name) => (string)Argument(args, name)!;

    static int Number(JObject args, string name) =>
        (int)Argument(args, name) is >= 0 and var number ? number : throw new ArgumentException($"The argument \"{name}\" is negative.");
}
