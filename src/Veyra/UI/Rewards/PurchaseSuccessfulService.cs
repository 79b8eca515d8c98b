using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Opens the results popup for whatever was bought or claimed. It grants nothing: the server has already done that.</summary>
public sealed class PurchaseSuccessfulService : IServiceStandard
{
    const string OfferClass = "LTO_Bundle";

    static readonly LocID purchaseTitle = "#-1244872999", endlessTitle = "#1910232938";
    static readonly LocID eventTitle = "#-1942571324", rewardTitle = "#-1315082918";

    static UIPanelService Panels => Service.Get<UIPanelService>();

    static PNL_Popup_PurchaseSuccessful Popup => PNL_Popup_PurchaseSuccessful.Instance;

    public void InitEssentials()
    {
        EventManager.Listen<ShowStorePurchasesScreen>((sender, purchase) => ShowPurchase(sender, purchase.bundleCode));
        EventManager.Listen<ShowStorePurchasesScreenCurrencyOnly>((_, purchase) =>
        {
            CloseStore();
            Popup.SetUp(purchaseTitle, returnsToStore: true).ShowCurrency(purchase.currencyCode, purchase.amount);
        });
        EventManager.Listen<ShowEndlessModeRewards>((_, rewards) =>
        {
            var bundle = PNL_Popup_PurchaseSuccessful.RequireBundle(rewards.bundleCode);
            CloseStore();
            Popup.SetUp(endlessTitle).ShowBundle(bundle);
        });
        EventManager.Listen<ShowProgressionEventRewards>(ShowEventRewards);
        EventManager.Listen<GoalRewardClickedEvent>((_, prize) => ShowReward(prize.RewardItemId));
        EventManager.Listen<DailyRewardMilestoneRewardEvent>((_, milestone) => ShowReward(milestone.RewardItemId, milestone.RewardAmount));
        EventManager.Listen<PromoCodeRedeemedEvent>((_, code) => ShowReward(code.ItemId));
        EventManager.Listen<MailboxItemClaimedEvent>((_, letter) => ShowReward(letter.RewardId, letter.RewardAmount));
    }

    public void InitFinal() { }

    static ICatalogItem? Find(string? id) => string.IsNullOrEmpty(id) ? null : ServerService.GetCatalogItem(id);

    static void ShowPurchase(object sender, string bundleCode)
    {
        if (bundleCode.Contains("season", StringComparison.Ordinal))
        {
            Panels.GetPanel<PNL_SeasonPass_PurchaseSuccessful>().ShowStorePurchasesResultsScreen();
            return;
        }
        if (Find(bundleCode) is not { } bundle || bundle.BundleItems.Count + bundle.BundleCurrencies.Count == 0) return;
        CloseStore();
        Popup.SetUp(purchaseTitle, returnsToStore: bundle.ItemClass != OfferClass).ShowBundle(bundle);
    }

    static void ShowReward(string? id, int amount = 1)
    {
        if (id is Currency.CoinsCode or Currency.CoinTokensCode or Currency.StarsCode) Popup.SetUp(rewardTitle).ShowCurrency(id, amount);
        else if (Find(id) is { } item) Popup.SetUp(rewardTitle).ShowBundle(item, Math.Max(amount, 1));
    }

    static void ShowEventRewards(object sender, ShowProgressionEventRewards rewards)
    {
        List<ICatalogItem> bundles = [.. rewards.bundleCodes.Select(PNL_Popup_PurchaseSuccessful.RequireBundle)];
        CloseStore();
        Popup.SetUp(eventTitle).ShowLists(
            AddUp(bundles.SelectMany(bundle => bundle.BundleItems).Where(IsNews)),
            AddUp(bundles.SelectMany(bundle => bundle.BundleCurrencies)),
            [.. (rewards.enviroItems ?? []).Select(decoration => decoration.decorationHash)]);

        bool IsNews(BundledItem item) => Find(item.Id) is not { Stacks: false }
            || rewards.inventoryBefore?.Items.Any(had => had.ItemId == item.Id) != true;
    }

    static List<(string Id, int Quantity)> AddUp(IEnumerable<BundledItem> entries) =>
        [.. entries.GroupBy(entry => entry.Id).Select(same => (same.Key, same.Sum(entry => entry.Quantity)))];

    static void CloseStore() => Panels.GetPanel<PNL_Store>().UI_CloseStore();
}
