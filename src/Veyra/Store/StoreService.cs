using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Store;

public interface IStoreService : IService
{
    /// <summary>Raised after every attempt to buy something, with the item's id and whether it was bought.</summary>
    event Action<string, bool>? OnPurchase;

    /// <summary>
    /// By product: converts the bought item into what it stands for, such as the piggy bank's credits. This finishes before the purchase is
    /// announced.
    /// </summary>
    Dictionary<string, Func<Task>> ProductClaims { get; }

    /// <summary>Whether the last purchase for money counted double.</summary>
    bool BonusCurrencyClaimedLastPurchase { get; }

    /// <summary>Fetches which packs have already counted double.</summary>
    Task FetchUserStoreDetails(CancellationToken cancellationToken = default);

    /// <summary>Whether this purchase of a pack would count double.</summary>
    bool WouldCountDouble(ICatalogItem item);

    /// <summary>Asks the player to confirm, and buys an item for its price in money or in credits. One purchase runs at a time.</summary>
    /// <returns>Whether it was bought.</returns>
    Task<bool> Purchase(string itemId);
}

/// <summary>Sells the catalogue's items. No real money is ever charged: such a purchase is only pretended, and says so.</summary>
[DependsOn(typeof(ServerService))]
public sealed class StoreService : IStoreService, IServiceAsync, IRegisterEmbeddedScriptInterface
{
    /// <summary>The ids of the packs that have counted double.</summary>
    JObject claimedBonuses = [];

    bool purchasing;

    public event Action<string, bool>? OnPurchase;

    public Dictionary<string, Func<Task>> ProductClaims { get; } = [];

    public bool BonusCurrencyClaimedLastPurchase { get; private set; }

    public string EssentialsLoadingMessage => "";
    public string FinalLoadingMessage => "";

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new StoreEmbeddedScriptInterface()];

    static UIPanelService Panels => Service.Get<UIPanelService>();

    public async Task InitEssentials()
    {
        if (Service.Get<ServerService>().DataCache?.hasClaimedBonusCurrency is { } cached) claimedBonuses = cached;
        else await FetchUserStoreDetails();
    }

    public Task InitFinal() => Task.CompletedTask;

    public async Task FetchUserStoreDetails(CancellationToken cancellationToken = default) =>
        claimedBonuses = await ServerService.Server.ServerScript.ExecuteFunctionAsync("Standard-HasClaimedBonusCurrency");

    public bool WouldCountDouble(ICatalogItem item) => item.IsCreditPack() && (bool?)claimedBonuses[item.ItemId] != true
        && Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("double_hc_on_first_purchase", true, false);

    public async Task<bool> Purchase(string itemId)
    {
        if (purchasing) return false;
        var item = ServerService.GetCatalogItemForce(itemId);
        bool bought = false;
        purchasing = true;
        try
        {
            bought = await (item.PriceInCents() is null ? BuyForCredits(item) : BuyForMoney(item));
        }
        finally
        {
            purchasing = false;
            OnPurchase?.Invoke(itemId, bought);
        }
        if (bought) EventManager.Fire(this, new ShowStorePurchasesScreen { bundleCode = itemId });
        return bought;
    }

    static async Task<bool> BuyForCredits(ICatalogItem item)
    {
        int price = item.PriceInCredits() ?? throw new InvalidOperationException($"{item.ItemId} has no price in money or credits.");
        int missing = price - Service.Get<Match3Service>().SpendableCredits;
        if (missing > 0) return await Refuse("Till_ShortTitle", new("Till_Short", [$"{missing}"]));
        if (!await Panels.GetPanel<UI_Popup_PurchaseWithGameCurrency>().Ask(item)) return false;
        return await AsyncCall.TryOrSay(ServerService.User.PurchaseItemAsync(item, Currency.CoinTokensCode), "Till_SoldOut");
    }

    async Task<bool> BuyForMoney(ICatalogItem item)
    {
        if (!await Panels.GetPanel<PNL_Popup_Purchase>().Ask(item)) return false;
        var (answer, refusal) = await Redeem(item.ItemId);
        if (refusal == "PurchasesOff") return await Refuse("Till_ClosedTitle", "Till_Closed");
        if (answer is null) return await Refuse("Till_SoldOutTitle", "Till_SoldOut");

        bool countedDouble = BonusCurrencyClaimedLastPurchase = (bool?)answer["bonusClaimed"] == true;
        if (countedDouble) claimedBonuses[item.ItemId] = true;
        EventManager.Fire(this, new BackendItemIAPPurchasedEvent { ProductId = item.ItemId, BonusCurrencyClaimed = countedDouble });
        if (ProductClaims.TryGetValue(item.ItemId, out var claim)) await claim();
        return true;
    }

    /// <returns>The server's answer, or the name of its reason to refuse.</returns>
    static async Task<(JToken? Answer, string? Refusal)> Redeem(string productId)
    {
        // The receipt is created only once, so that the server recognises a retry.
        var arguments = new Dictionary<string, object?> { ["productId"] = productId, ["receipt"] = $"pretend:{Guid.NewGuid():N}" };
        return (await SafeServerCall.Create(Try).WithInternetConnectionErrorMessage().Execute()).Result;

        async Task<(JToken?, string?)> Try()
        {
            try { return (await ServerService.User.RunGenericUpdateServerScript("Entity-RedeemReceipt", arguments), null); }
            catch (CloudFunctionException refusal) { return (null, refusal.Reason); }
        }
    }

    /// <summary>Tells the player why nothing was bought.</summary>
    static async Task<bool> Refuse(LocID title, LocStruct reason)
    {
        await Panels.GetPopup(UIPopupIds.PopupPurchaseRefused).SetTitle(title).SetBodyText(reason).ShowPopupOnTopAsync();
        return false;
    }
}

/// <summary>What scripts can find out about the store, as <c>api.store</c>.</summary>
public sealed class StoreEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "store";

    public bool DailyRewardAvailable => Service.Get<IStoreDailyRewardService>().DailyRewardAvailable;
}
