namespace Backend.Tests;

/// <summary>A call whose answer was lost is retried: it must count only once, and its answer must not set the game back.</summary>
public sealed class LostAnswerTests : ServerTest
{
    static readonly object oneStapler = new { itemId = Stapler, currencyCode = "GM", amount = 1 };

    [Theory]
    [InlineData("PurchaseItem", """{itemId: "booster_bomb", currencyCode: "GM", amount: 1}""", 200, 14)]
    [InlineData("ContinueLevel", "{continueCount: 0}", 200, 8)]
    [InlineData("PurchasePremiumChoice", """{cost: 5, currencyCode: "GM", isApartmentPurchase: false}""", 200, 15)]
    [InlineData("CompleteTask", """{coreData: {}, rewards: [{Type: 0, Id: "CN", Amount: 20}]}""", 220, 20)]
    [InlineData("ClaimProgressionRewards", """{rewards: [{Type: 0, Id: "GM", Amount: 5}]}""", 200, 25)]
    [InlineData("ClaimCourtCaseReward", """{reward: {Type: 0, Id: "CN", Amount: 20}}""", 220, 20)]
    [InlineData("ClaimRewards", """{claimKey: "GRw_near"}""", 300, 20)]
    [InlineData("ClaimDailyReward", "{doubleRewards: false}", 300, 20)]
    [InlineData("ClaimStoreDailyReward", "{watchedAd: true}", 200, 22)]
    [InlineData("RedeemReceipt", """{productId: "vx_coinpack_one", receipt: "pretend:1"}""", 200, 45)]
    public void A_retry_pays_and_charges_once(string function, string args, int coins, int credits)
    {
        var player = NewPlayer();
        var answer = player.RunWithRetry(function, JObject.Parse(args));
        Assert.Equal((coins, credits), (player.Coins, player.Credits));
        Assert.Equal(credits, (int)answer["inventory"]!["VirtualCurrency"]!["GM"]!);
    }

    [Theory]
    [InlineData("CompleteTask", """{coreData: {}, rewards: [{Type: 0, Id: "CN", Amount: 20}]}""", "rewards", 220)]
    [InlineData("ClaimProgressionRewards", """{rewards: [{Type: 0, Id: "CN", Amount: 20}]}""", "rewards", 220)]
    [InlineData("PurchasePremiumChoice", """{cost: 5, currencyCode: "CN", isApartmentPurchase: false}""", "cost", 195)]
    public void What_marks_a_payment_is_saved_with_it_and_only_if_it_is_made(string function, string args, string needed, int coins)
    {
        var (player, sent) = (NewPlayer(), JObject.Parse(args));
        player.SaveData("Narrative", new { ObjVer = 1 });
        JObject Marked(int version, string mark) => new(sent) { ["Narrative"] = new JObject { ["ObjVer"] = version, ["mark"] = mark } };

        var bad = Marked(2, "unpaid");
        bad[needed] = "free";
        Assert.Equal("InvalidArgument", player.Refusal(function, bad));
        Assert.Equal((1, 200), (player.LoadData("Narrative").Count, player.Coins));

        // By the time of the retry the story has moved on.
        player.Line.LoseAnswer(function);
        Assert.True(player.Call(function, Marked(2, "first try")).IsFaulted);
        player.Run(function, Marked(3, "retry"));
        Assert.Equal(("retry", coins), ((string?)player.LoadData("Narrative")["mark"], player.Coins));
        Assert.Equal(3, (int)player.LoadData("SaveDataVersions")["ObjectVersions"]!["Narrative"]!);
    }

    [Fact]
    public void A_level_is_won_once()
    {
        var player = NewPlayer();
        var answer = player.RunWithRetry("CompleteMatch3Level", player.WinOf(1));
        Assert.Equal((250, 1, 2), (player.Coins, player.Stars, (int)answer["coreData"]!["Match3Level"]!));
    }

    [Fact]
    public void A_retry_is_known_although_the_core_data_changed_and_gets_things_as_they_stand_now()
    {
        var player = NewPlayer();
        var rewards = new[] { new { Type = 0, Id = "CN", Amount = 10 } };
        player.Line.LoseAnswer("CompleteTask");
        Assert.True(player.Call("CompleteTask", new { coreData = new { PlayTime = 1 }, rewards }).IsFaulted);
        player.WinNext();
        var answer = player.Run("CompleteTask", new { coreData = new { PlayTime = 2 }, rewards });
        Assert.Equal((2, 260), ((int)answer["coreData"]!["Match3Level"]!, (int)answer["inventory"]!["VirtualCurrency"]!["CN"]!));
    }

    [Fact]
    public void A_retry_hears_the_first_calls_result()
    {
        var player = NewPlayer();
        var answer = player.RunWithRetry("RedeemPromoCode", new { promoCode = "TICKET7" });
        Assert.Equal("vx_gift_coins_200", (string?)answer["returnData"]!["itemId"]);
        Assert.Single(player.Mail, letter => (int)letter["Type"]! == 1);
        player.RunWithRetry("AcceptGift", new { friendId = "ines" });
    }

    [Fact]
    public void The_id_outlasts_further_failures_and_is_free_again_after_a_result()
    {
        var player = NewPlayer();
        player.Line.LoseAnswer("PurchaseItem");
        player.Line.Fail("PurchaseItem", ApiErrorCode.GatewayTimeout);
        Assert.True(player.Call("PurchaseItem", oneStapler).IsFaulted);
        Assert.Equal(ApiErrorCode.GatewayTimeout, Player.ErrorOf(player.Call("PurchaseItem", oneStapler)));
        player.Run("PurchaseItem", oneStapler);
        Assert.Equal(1, player.CountOf(Stapler));
        player.Run("PurchaseItem", oneStapler);
        Assert.Equal(2, player.CountOf(Stapler));
    }

    [Fact]
    public void A_booster_is_used_up_once()
    {
        var player = NewPlayer();
        player.Run("PurchaseItem", new { itemId = Stapler, currencyCode = "GM", amount = 4 });
        string itemInstanceId = player.Item(Stapler)!.ItemInstanceId!;
        player.RunWithRetry("RevokeItems", new { items = new[] { new { itemInstanceId, count = 1 } } });
        player.Line.LoseAnswer("ConsumeItem");
        Assert.True(player.Api.ConsumeItemAsync(itemInstanceId, 1).IsFaulted);
        Player.ResultOf(player.Api.ConsumeItemAsync(itemInstanceId, 1));
        Assert.Equal(2, player.CountOf(Stapler));
    }

    [Fact]
    public void A_fault_in_the_middle_of_a_call_undoes_all_of_it_and_tells_the_player_nothing()
    {
        var player = NewPlayer();
        Database.InTransaction(sql => sql.Run("ALTER TABLE requests DROP COLUMN made"));
        var error = player.Call("PurchaseItem", oneStapler).Result.Error!;
        Assert.Equal((ApiErrorCode.InternalServerError, 500), (error.Code, error.HttpCode));
        Assert.DoesNotContain("requests", error.Message);
        Assert.Equal((20, 0), (player.Credits, player.CountOf(Stapler)));
        Assert.Single(Errors);
        Errors.Clear();
    }
}
