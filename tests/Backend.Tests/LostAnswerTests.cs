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
    public void A_retried_call_pays_and_charges_only_once(string function, string args, int coins, int credits)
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
    public void Story_progress_is_saved_together_with_its_payment_or_not_at_all(string function, string args, string needed, int coins)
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
    public void A_retried_win_counts_only_once()
    {
        var player = NewPlayer();
        var answer = player.RunWithRetry("CompleteMatch3Level", player.WinOf(1));
        Assert.Equal((250, 1, 2), (player.Coins, player.Stars, (int)answer["coreData"]!["Match3Level"]!));
    }

    [Fact]
    public void A_retry_with_changed_core_data_is_recognised_and_returns_current_data()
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
    public void A_retry_returns_the_result_of_the_first_call()
    {
        var player = NewPlayer();
        var answer = player.RunWithRetry("RedeemPromoCode", new { promoCode = "TICKET7" });
        Assert.Equal("vx_gift_coins_200", (string?)answer["returnData"]!["itemId"]);
        Assert.Single(player.Mail, letter => (int)letter["Type"]! == 1);
        player.RunWithRetry("AcceptGift", new { friendId = "ines" });
    }

    [Fact]
    public void A_call_keeps_its_request_id_through_failures_until_it_gets_a_result()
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
    public void Retrying_the_use_of_a_booster_consumes_it_only_once()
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
    public void A_server_fault_during_a_call_rolls_it_back_and_reveals_no_details()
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
