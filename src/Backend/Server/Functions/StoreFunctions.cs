using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Sells for coins or credits. The game decides what is on display, the catalogue sets the price.</summary>
sealed class PurchaseItem : CloudFunction
{
    const int MostAtOnce = 99;

    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        var (id, code, quantity) = (args.Text("itemId"), args.Text("currencyCode"), args.Number("amount"));
        var item = call.Content.Catalogue.Find(id) ?? throw new Refusal(Reason.UnknownItem, $"There is no item {id}.");
        int most = item.IsOwnedOnce ? 1 : MostAtOnce;
        Require(quantity >= 1 && quantity <= most, Reason.InvalidArgument, $"amount is a quantity from 1 to {most}.");
        if (item.IsOwnedOnce && call.Inventory.Owns(id)) return Parts.Inventory;
        if (item.VirtualCurrencyPrices is not { } prices || !prices.TryGetValue(code, out uint listed))
            throw new Refusal(Reason.NotForSale, $"{id} has no price in {code}.");

        int price = checked((int)listed);
        if (code == Currency.Coins) price += (int)MathF.Round(price * Surcharge(call, args));
        call.Inventory.Charge(code, checked(price * quantity));
        call.Inventory.Grant(id, quantity);
        return Parts.InventoryChanges;
    }

    /// <summary>The share added to prices in coins. It is calculated as in the game: 32-bit floats, halves rounded to even.</summary>
    static float Surcharge(Call call, Arguments args)
    {
        int? index = call.IsDeveloper && args.Has("modifierIndex")
            ? args.SignedNumber("modifierIndex")
            : call.Content.RemoteConfig.Number("sc_purchasable_price_modifier_index");
        return call.Settings.SCPurchaseCostModifier.ElementAtOrDefault(index ?? -1);
    }
}

sealed class RevokeItems : CloudFunction
{
    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        foreach (var item in args.Objects("items")) call.Inventory.Consume(item.Text("itemInstanceId"), item.Number("count"));
        return Parts.InventoryChanges;
    }
}

/// <summary>Grants items sold for real money. All receipts are pretend ones, and each counts only once on the whole server.</summary>
sealed class RedeemReceipt : CloudFunction
{
    const string Pretend = "pretend:", CreditPack = "coinpack", Offer = "LTO_Bundle";

    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        var (id, receipt) = (args.Text("productId"), args.Text("receipt"));
        Require(call.Options.PretendPurchases, Reason.PurchasesOff, "This server takes no pretend purchases.");
        Require(receipt.StartsWith(Pretend, StringComparison.Ordinal) && receipt != Pretend, Reason.InvalidReceipt, "This is no receipt.");
        var row = new { receipt, call.PlayerId, id, made = call.RealNow.Stored() };
        if (call.Sql.Run("INSERT INTO receipts VALUES (@receipt, @PlayerId, @id, @made) ON CONFLICT DO NOTHING", row) == 0)
        {
            string? owner = call.Sql.Text("SELECT player FROM receipts WHERE receipt = @receipt", row);
            Require(owner == call.PlayerId, Reason.InvalidReceipt, "The receipt is another player's.");
            return Redeemed(isDoubled: false);
        }

        if (call.Content.Catalogue.Find(id) is not { PriceInCents: { } cents } item || !IsForSale(call, item))
            throw new Refusal(Reason.NotForSale, $"{id} isn't for sale to this player.");
        Require(item.ItemClass != Offer || call.Claims.TryMake($"offer:{id}"), Reason.NotForSale, $"{id} has been bought before.");
        bool isDoubled = item.ItemClass == CreditPack && call.Content.RemoteConfig.IsOn("double_hc_on_first_purchase")
            && call.Claims.TryMake(HasClaimedBonusCurrency.Claim + id);
        int times = isDoubled ? 2 : 1;
        call.Inventory.Grant(id, times);

        var core = call.Core;
        (core.TotalRMSpend, core.HighestRMSpend) = (checked(core.TotalRMSpend + cents), Math.Max(core.HighestRMSpend, cents));
        core.Add("TotalItemsPurchased", 1);
        core.Add("TotalCoinsPurchased", item.AmountOf(Currency.Coins) * times);
        core.Add("TotalCoinTokensPurchased", item.AmountOf(Currency.Credits) * times);
        return Redeemed(isDoubled);
    }

    static bool IsForSale(Call call, Product item) => !(item.IsOwnedOnce && call.Inventory.Owns(item.ItemId))
        && (item.ItemId != ClaimPiggyBank.Item || call.Core.PiggyBank >= call.Settings.PiggyBankSettings.MinPurchasable_b);

    static Answer Redeemed(bool isDoubled) => new(Parts.CoreData | Parts.Inventory, new JObject { ["bonusClaimed"] = isDoubled });
}

/// <summary>Returns which packs have been doubled.</summary>
sealed class HasClaimedBonusCurrency : CloudFunction
{
    public const string Claim = "bonus:";

    public static JObject Describe(Call call) => new(call.Claims.After(Claim).Select(pack => new JProperty(pack, true)));

    public override Answer Run(Call call, Arguments args) => Describe(call);
}

sealed class ClaimPiggyBank : CloudFunction
{
    /// <summary>A receipt puts it in the inventory, so that the purchase survives if the game is killed before claiming it.</summary>
    public const string Item = "vx_piggybank";

    public override Answer Run(Call call, Arguments args)
    {
        if (call.Inventory.TryUseUp(Item))
        {
            var core = call.Core;
            call.Inventory.Grant(Currency.Credits, core.PiggyBank);
            core.Add("TotalCoinTokensPurchased", core.PiggyBank);
            (core.PiggyBank, core.ClaimedPiggyBankLevel) = (0, core.LevelInAll);
        }
        return Parts.CoreData | Parts.Inventory;
    }
}

/// <summary>A one-time present of credits.</summary>
sealed class ClaimPreWarmer : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        var present = call.Settings.PreWarmerSettings;
        bool isOpen = call.Content.RemoteConfig.IsOn("prewarmer_enabled") && call.Core.Match3Level >= present.EnabledFromLevel;
        Require(isOpen, Reason.Locked, "The present isn't due.");
        if (!call.Core.PreWarmerReceived) call.Inventory.Grant(Currency.Credits, present.PreWarmerCreditsAmount);
        call.Core.PreWarmerReceived = true;
        return Parts.CoreData | Parts.Inventory;
    }
}

sealed class RedeemPromoCode : CloudFunction
{
    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        string typed = args.Text("promoCode").Trim();
        var guesses = HourlyLimit.WrongCodes(call);
        var promo = call.Content.PromoCodes.FirstOrDefault(one => one.Code.Equals(typed, StringComparison.OrdinalIgnoreCase));
        if (promo == null || promo.Expires <= call.Now || guesses.IsReached)
        {
            guesses.Count();
            return Told("error", "InvalidPromoCode");
        }
        if (!call.Claims.TryMake($"code:{promo.Code.ToUpperInvariant()}")) return Told("error", "AlreadyRedeemed");
        call.Inventory.Grant(promo.ItemId);
        return Told("itemId", promo.ItemId);
    }

    static Answer Told(string key, string value) => new(Parts.Inventory, new JObject { [key] = value });
}
