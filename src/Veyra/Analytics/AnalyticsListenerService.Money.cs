using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.Analytics;

// Where money comes from and where it goes: "hcEvent" for credits, "scEvent" for coins and stars.
public sealed partial class AnalyticsListenerService
{
    const string Source = "SOURCE", Sink = "SINK";
    const string Coins = Currency.CoinsCode, Credits = Currency.CoinTokensCode, Stars = Currency.StarsCode;

    static void HearMoney()
    {
        Hear<LevelCompleteEvent>(e =>
        {
            if (e.CompleteState != Match3GameState.GameWon) return;
            Earned(Coins, e.EORCoinsEarned, "Level Won", $"level_{e.LevelIndex}");
            Earned(Stars, e.IsEndlessMode ? 0 : 1, "Level Won", $"level_{e.LevelIndex}");
        });
        Hear<ChapterCompleteRewardsClaimedEvent>(e => EarnedBoth(e.CoinsEarned, e.CreditsEarned, "Chapter Complete"));
        Hear<DataMigratedEvent>(e => EarnedBoth(e.scValue, e.hcValue, "Data Migration Compensation", e.version));
        Hear<CourtCaseRewardClaimedEvent>(e => Earned(e.CurrencyCode, e.Amount, "Court Case"));
        Hear<DailyRewardClaimedEvent>(e =>
            Earned(e.RewardId, e.IsCurrency ? e.CurrencyAmount : 0, "Daily Reward", $"Daily Reward - {e.DailyRewardIndex}"));
        Hear<GoalsClaimedEvent>(e => Earned(Credits, e.RewardedCredits, "Goals Claimed"));
        Hear<PiggyBankClaimedEvent>(e => Earned(Credits, e.ClaimedCredits, "Piggy Bank"));
        Hear<PreWarmerClaimedEvent>(_ => Earned(Credits, Settings.PreWarmerSettings.PreWarmerCreditsAmount, "PreWarmer"));
        Hear<StoreDailyRewardClaimedEvent>(_ => Earned(Credits, Settings.DailyRewardSettings.InStoreDailyRewardAmount, "Store Gift"));
        Hear<StoreDailyRewardAdClaimedEvent>(_ => Earned(Credits, Settings.DailyRewardSettings.InStoreDailyRewardAmount, "Store Ad Gift"));
        Hear<BackendItemIAPPurchasedEvent>(e => EarnedBundle(e.ProductId, "IAP Purchased", e.ProductId, e.BonusCurrencyClaimed ? 2 : 1));
        Hear<ProgressionEventClaimedRewards>(e => EarnedBundle(e.claimedRewardItemID, "Progression Event", e.eventID));
        Hear<PromoCodeRedeemedEvent>(e => EarnedBundle(e.ItemId, "Promo Code", $"Promo redeem - {e.PromoCode} - {e.ItemId}"));

        Hear<BoosterPurchasedEvent>(e => BoughtItem(e.BoosterId, "Booster Purchased"));
        Hear<HubWorld.EnvironmentItemPurchased>(e => BoughtItem(e.itemId, "Decoration Purchased"));
        Hear<PurchasedCustomisationSkinEvent>(e => Bought(e.styleCardId, e.currencyCode, e.cost, "Style Purchased"));
        Hear<LevelContinuedEvent>(e =>
            Bought("Match3LevelContinued", Credits, e.ContinueCost, "Level Continued", $"continued_level_{Player.CurrentMatch3Level}"));
        Hear<LivesRefilledEvent>(_ => Bought("RefillLives", Credits, Settings.LivesSettings.RechargeLivesCost, "Lives Refilled"));
        Hear<MultiChoiceSelectedEvent>(e => Bought(e.ChoiceNodeId, Credits, e.PurchaseCost, "Premium Choice"));
        Hear<TaskStartedEvent>(e => Bought(e.TaskId, Stars, e.Resumed ? 0 : e.StarCost, "Task Started"));
        Hear<ChapterGateUnlockedEvent>(_ => Flow(Sink, Stars, GateCost, "Chapter Gate", $"chapter_{Chapter}"));
    }

    static int GateCost => Settings.NarrativeSettings.Chapters.ElementAtOrDefault(Chapter).UnlockCost;

    static void Earned(string currency, int amount, string sourceType, string? source = null) =>
        Flow(Source, currency, amount, sourceType, source ?? sourceType);

    static void EarnedBoth(int coins, int credits, string sourceType, string? source = null)
    {
        Earned(Coins, coins, sourceType, source);
        Earned(Credits, credits, sourceType, source);
    }

    static void EarnedBundle(string? itemId, string sourceType, string source, int times = 1)
    {
        foreach (var (currency, amount) in ServerService.GetCatalogItem(itemId)?.BundleCurrencies ?? [])
            Earned(currency, amount * times, sourceType, source);
    }

    static void BoughtItem(string itemId, string sourceType)
    {
        if (ServerService.GetCatalogItem(itemId)?.VirtualCurrencyPrices?.FirstOrDefault() is { Key: { } currency, Value: var price })
            Bought(itemId, currency, (int)price, sourceType);
    }

    static void Bought(string item, string currency, int price, string sourceType, string? source = null)
    {
        if (price > 0) Note("inGamePurchaseEvent", new { item, currency, price });
        Flow(Sink, currency, price, sourceType, source ?? item);
    }

    static void Flow(string mode, string currency, int amount, string sourceType, string source)
    {
        if (amount > 0) Note(currency == Credits ? "hcEvent" : "scEvent", new { mode, currency, amount, sourceType, source });
    }
}
