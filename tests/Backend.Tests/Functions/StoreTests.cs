namespace Backend.Tests.Functions;

public sealed class StoreTests : ServerTest
{
    const string Wall = "ENV_APT01_V01_Wall";

    static object Order(string itemId, string currencyCode = "GM", int amount = 1) =>
        new { itemId, currencyCode, amount, modifierIndex = 1 };

    [Fact]
    public void A_purchase_returns_new_balances_and_item_totals_but_not_the_opened_bundle()
    {
        var player = NewPlayer();
        player.Run("PurchaseItem", Order(Stapler));
        var changes = player.Run("PurchaseItem", Order("vx_bundle_3heels"))["inventoryChanges"]!;
        Assert.Equal("""{"GM":{"Balance":3}}""", changes["virtualCurrencyChanges"]!.ToText());
        var item = Assert.Single(changes["itemChanges"]!).ToObject<ItemInstance>()!;
        Assert.Equal((Stapler, 4, 0), (item.ItemId, item.RemainingUses, item.UsesIncrementedBy));
    }

    [Theory]
    [InlineData("nothing", "GM", 1, "UnknownItem"), InlineData(Stapler, "CN", 1, "NotForSale")]
    [InlineData("vx_coinpack_six", "GM", 1, "NotForSale")]
    [InlineData(Stapler, "GM", 0, "InvalidArgument"), InlineData(Stapler, "GM", -1, "InvalidArgument")]
    [InlineData(Stapler, "GM", 100, "InvalidArgument"), InlineData(Wall, "CN", 2, "InvalidArgument")]
    [InlineData(Stapler, "GM", 5, "NotEnoughCurrency")]
    public void An_invalid_or_unaffordable_order_is_refused_and_changes_nothing(string item, string code, int amount, string refusal)
    {
        var player = NewPlayer();
        Assert.Equal(refusal, player.Refusal("PurchaseItem", Order(item, code, amount)));
        Assert.Equal((200, 20, 0), (player.Coins, player.Credits, player.Inventory.Inventory!.Count));
    }

    [Theory]
    [InlineData(0, 100), InlineData(1, 80), InlineData(2, 125), InlineData(7, 100)]
    public void Furniture_is_sold_once_at_its_rooms_price_times_the_configured_factor(int index, int price)
    {
        var player = NewPlayer();
        Configure("sc_purchasable_price_modifier_index", index);
        player.Run("PurchaseItem", Order(Wall, "CN"));
        Assert.Equal(["inventory"], KeysOf(player.Run("PurchaseItem", Order(Wall, "CN"))));
        Assert.Equal((200 - price, 1), (player.Coins, player.CountOf(Wall)));
    }

    [Fact]
    public void Timed_items_extend_each_other_and_disappear_when_they_expire()
    {
        var player = NewPlayer();
        var began = Now;
        Give(player, "GM", 100);
        player.Run("RedeemPromoCode", new { promoCode = "HEARSAY" });
        Now = Now.AddMinutes(10);
        player.Run("PurchaseItem", Order("vx_evening_off"));
        var old = player.Item(Hearts)!;
        Assert.Equal(began.AddMinutes(150), old.Expiration);

        Now = Now.AddHours(3);
        var changes = player.Run("PurchaseItem", Order("vx_evening_off"))["inventoryChanges"]!;
        Assert.Equal([old.ItemInstanceId], changes["removedItems"]!.Values<string>());
        Assert.Equal(Now.AddHours(2), player.Item(Hearts)!.Expiration);
    }

    [Fact]
    public void Players_can_give_up_only_items_they_own_and_no_more_than_they_have()
    {
        var (player, other) = (NewPlayer(), NewPlayer());
        player.Run("PurchaseItem", Order(Stapler, amount: 2));
        var all = new { items = new[] { new { itemInstanceId = player.Item(Stapler)!.ItemInstanceId, count = 9 } } };
        other.Run("RevokeItems", all);
        Assert.Equal(2, player.CountOf(Stapler));
        var changes = player.Run("RevokeItems", all)["inventoryChanges"]!;
        Assert.Equal((0, 1, 0), (changes["itemChanges"]!.Count(), changes["removedItems"]!.Count(), player.CountOf(Stapler)));
    }

    [Fact]
    public void A_receipt_counts_once_on_the_whole_server()
    {
        var (player, other) = (NewPlayer(), NewPlayer());
        var receipt = new { productId = "vx_bundle_starterpack_initial", receipt = "pretend:1" };
        player.Run("RedeemReceipt", receipt);
        var core = player.Run("RedeemReceipt", receipt)["coreData"]!;
        Assert.Equal((700, 80, 3), (player.Coins, player.Credits, player.CountOf(Stapler)));
        Assert.Equal((199, 1, 60), ((int)core["TotalRMSpend"]!, (int)core["TotalItemsPurchased"]!, (int)core["TotalCoinTokensPurchased"]!));

        Assert.Equal("InvalidReceipt", other.Refusal("RedeemReceipt", receipt));
        Assert.Equal("InvalidReceipt", other.Refusal("RedeemReceipt", receipt with { receipt = "real:2" }));
        Assert.Equal("NotForSale", player.Refusal("RedeemReceipt", receipt with { receipt = "pretend:2" }));
        Assert.Equal("NotForSale", other.Refusal("RedeemReceipt", new { productId = "vx_gift_credits_20", receipt = "pretend:2" }));
        Server.Options = Server.Options with { PretendPurchases = false };
        Assert.Equal("PurchasesOff", other.Refusal("RedeemReceipt", receipt with { receipt = "pretend:2" }));
        Assert.Equal(1, Count("receipts"));
    }

    [Fact]
    public void The_first_credit_pack_of_each_kind_is_doubled_while_the_bonus_is_on()
    {
        var player = NewPlayer();
        Configure("double_hc_on_first_purchase", true);
        string[] packs = ["vx_coinpack_one", "vx_coinpack_one", "vx_offer_a_small"];
        Assert.Equal([true, false, false], packs.Select(pack => (bool)player.Buy(pack)["returnData"]!["bonusClaimed"]!));
        Assert.Equal(20 + 50 + 25 + 35, player.Credits);
        Assert.Equal("""{"vx_coinpack_one":true}""", player.Run("HasClaimedBonusCurrency").ToText());
    }

    [Fact]
    public void The_piggy_bank_pays_out_its_credits_only_after_being_bought()
    {
        var player = PlayerAt(31, core: new { PiggyBank = 56 });
        Assert.Equal("NotForSale", player.Refusal("RedeemReceipt", new { productId = "vx_piggybank", receipt = "pretend:1" }));
        player.WinNext();
        player.Run("ClaimPiggyBank");
        Assert.Equal(20, player.Credits);
        player.Buy("vx_piggybank");
        var core = player.RunWithRetry("ClaimPiggyBank")["coreData"]!;
        Assert.Equal((80, 0, 32), (player.Credits, (int)core["PiggyBank"]!, (int)core["ClaimedPiggyBankLvl"]!));
    }

    [Fact]
    public void A_piggy_bank_emptied_after_the_last_level_pauses_and_refills_in_endless_levels()
    {
        var player = PlayerAt(LastLevel + 1, core: new { PiggyBank = 60 });
        player.Buy("vx_piggybank");
        player.Run("ClaimPiggyBank");
        Assert.Equal([0, 0, 4, 8, 12], Enumerable.Range(0, 5).Select(_ => (int)player.WinEndless()["coreData"]!["PiggyBank"]!));
    }

    [Fact]
    public void A_player_can_buy_each_bundle_of_an_offer_only_once()
    {
        var player = NewPlayer();
        player.RunWithRetry("RedeemReceipt", new { productId = "vx_offer_a_small", receipt = "pretend:1" });
        Assert.Equal("NotForSale", player.Refusal("RedeemReceipt", new { productId = "vx_offer_a_small", receipt = "pretend:2" }));
        player.Buy("vx_offer_a_medium");
        NewPlayer().Buy("vx_offer_a_small");
        Assert.Equal(20 + 35 + 110, player.Credits);
    }

    [Fact]
    public void The_one_time_credit_gift_unlocks_at_its_level_and_is_paid_once()
    {
        var player = PlayerAt(44);
        Assert.Equal("Locked", player.Refusal("ClaimPreWarmer"));
        player.WinNext();
        player.RunWithRetry("ClaimPreWarmer");
        Assert.Equal(35, player.Credits);
    }

    [Fact]
    public void A_promo_code_in_upper_or_lower_case_works_once_until_it_expires_and_guesses_are_limited()
    {
        var player = NewPlayer();
        Edit(ServerContent.PromoCodesFile, codes => codes[2]!["expires"] = "2026-01-05T11:00:00Z");
        string Redeem(string promoCode) =>
            player.Run("RedeemPromoCode", new { promoCode })["returnData"]!.Values<JProperty>().Single()!.Value.ToString();
        string[] typed = [" ticket7 ", "TICKET7", "HEARSAY", "TICKET8"];
        Assert.Equal(["vx_gift_coins_200", "AlreadyRedeemed", "InvalidPromoCode", "InvalidPromoCode"], typed.Select(Redeem));
        Assert.Equal(400, player.Coins);

        Server.Options = Server.Options with { LimitsRates = true };
        for (int guess = 0; guess < 10; guess++) Assert.NotNull(player.Api.AddFriendAsync("NOBODY").Result.Error);
        Assert.Equal("InvalidPromoCode", Redeem("OPENTHEBRIEFCASE"));
        Now = Now.AddHours(1);
        Assert.Equal("vx_gift_credits_20", Redeem("OPENTHEBRIEFCASE"));
    }

    [Fact]
    public void A_balance_never_wraps_round()
    {
        var player = NewPlayer();
        Give(player, "CN", int.MaxValue - 300);
        Assert.Equal("InvalidArgument", player.Refusal("PurchaseItem", Order("vx_purse_small")));
        Assert.Equal((int.MaxValue - 100, 20), (player.Coins, player.Credits));
    }
}
