namespace Backend.Tests.Functions;

public sealed class StoryTests : ServerTest
{
    static object Money(string Id, int Amount) => new { Type = 0, Id, Amount, BackendID = "" };

    static string[] Started(Player player) => [.. player.LoadData("startedNarrativeTasks")["startedTasks"]!.Values<string>()!];

    [Fact]
    public void Starting_a_task_costs_its_stars_once_and_is_never_refused()
    {
        var player = NewPlayer();
        Give(player, "ST", 4);
        foreach (string? taskID in (string?[])["0-1", "0-1", "2-0", "box", "unknown", null])
            player.Run("StartTask", new { taskID, cost = 0 });
        Assert.Equal(2, player.Stars);
        Assert.Equal(["0-1"], Started(player));

        SetCore(player, new { Rep = 20 });
        Configure("first_task_free_after_nar_gate", true);
        foreach (string taskID in (string[])["box", "2-0"]) player.Run("StartTask", new { taskID, cost = 0 });
        Assert.Equal((2, 3), (player.Stars, Started(player).Length));
    }

    [Theory]
    [InlineData(0, 1, null, 0), InlineData(4, 4, null, 2), InlineData(3, 4, null, 2), InlineData(4, 4, "narrative_cost_reduction", 1)]
    [InlineData(4, 4, "chapter_stargate_enabled", 0)]
    public void A_chapter_gate_costs_the_configured_stars_only_once(int saved, int chapter, string? flipped, int cost)
    {
        var player = PlayerAt(1, saved, core: new { ChUnlk = chapter - 1 });
        Give(player, "ST", 5);
        if (flipped != null) Edit(ServerContent.RemoteConfigFile, config => config[flipped] = !(bool)config[flipped]!);
        Assert.Equal("Locked", player.Refusal("UnlockChapter", new { ChapterID = saved + 2 }));
        player.RunWithRetry("UnlockChapter", new { ChapterID = chapter, ReduceCostEnabled = true, ForceFree = true });
        Assert.Equal((5 - cost, chapter), (player.Stars, (int)player.Core["ChUnlk"]!));
    }

    /// <summary>Only a modified game skips one. A chapter started without its gate, as in old saves, is left alone.</summary>
    [Fact]
    public void Unlocking_a_later_chapter_also_charges_for_the_skipped_gates()
    {
        var player = PlayerAt(1, chapter: 5);
        Give(player, "ST", 1 + 1 + 2 + 2 - 1);
        Assert.Equal("NotEnoughCurrency", player.Refusal("UnlockChapter", new { ChapterID = 5 }));
        player.Run("StartTask", new { taskID = "2-0" });
        Give(player, "ST", 4);
        player.Run("UnlockChapter", new { ChapterID = 5 });
        Assert.Equal(1, player.Stars);
    }

    /// <summary>It would cost nothing, and open the gates of all chapters below it.</summary>
    [Fact]
    public void A_nonexistent_chapter_cannot_be_unlocked()
    {
        var player = PlayerAt(1, chapter: 99);
        Assert.Equal("Locked", player.Refusal("UnlockChapter", new { ChapterID = 99 }));
    }

    [Fact]
    public void Progress_rewards_are_capped_at_what_the_story_has_offered_so_far()
    {
        var player = NewPlayer();
        var greedy = new { rewards = new[] { Money("CN", 1000), Money("ST", 5), new { Type = 1, Id = Stapler, Amount = 9 } } };
        player.Run("ClaimProgressionRewards", greedy);
        Assert.Equal((240, 0, 0, 3), (player.Coins, player.Stars, player.CountOf(Stapler), Warnings.Count));

        player.Run("StartTask", new { taskID = "0-0" });
        var coreData = new { FirstName = "Ada", Rep = 700 };
        var answer = player.Run("CompleteTask", new { coreData, rewards = new[] { Money("RP", 20) } });
        Assert.Equal(("Ada", 20), ((string?)answer["coreData"]!["FirstName"], (int)answer["coreData"]!["Rep"]!));
        player.Run("ClaimProgressionRewards", greedy);
        player.Run("ClaimProgressionRewards", greedy);
        Assert.Equal((260, 1), (player.Coins, player.CountOf(Stapler)));
    }

    [Fact]
    public void Court_rewards_have_a_cap_separate_from_other_story_rewards()
    {
        var player = NewPlayer();
        for (int verdict = 0; verdict < 3; verdict++) player.Run("ClaimCourtCaseReward", new { reward = Money("CN", 60) });
        Assert.Equal(300, player.Coins);
        player.Run("ClaimProgressionRewards", new { rewards = new[] { Money("CN", 40) } });
        Assert.Equal(340, player.Coins);
    }

    [Fact]
    public void A_retried_court_case_pays_only_what_exceeds_its_best_verdict()
    {
        var player = NewPlayer();
        player.Run("StartTask", new { taskID = "0-0" });
        Give(player, "ST", 9);
        player.Run("StartTask", new { taskID = "1-0" });
        (string Case, int Fee, int Coins)[] verdicts = [("first", 60, 260), ("first", 30, 260), ("first", 100, 300), ("last", 60, 360)];
        foreach (var (caseID, fee, coins) in verdicts)
        {
            player.Run("ClaimCourtCaseReward", new { reward = Money("CN", fee), caseID });
            Assert.Equal(coins, player.Coins);
        }
        Assert.Empty(Warnings);
    }

    [Fact]
    public void A_scene_reward_key_pays_the_listed_reward_and_only_level_10_needs_no_key()
    {
        var player = PlayerAt(9);
        var answer = player.Run("ClaimRewards", new { claimKey = "GRw_near", rewards = new[] { Money("GM", 999) } });
        Assert.True((bool)answer["genericData"]!["BoolSaveData"]!["GRw_near"]!);
        Assert.Equal((300, 20), (player.Coins, player.Credits));

        var present = new { rewards = new[] { new { Type = 1, Id = "level_10_rewards", Amount = 5 } } };
        object[] bad = [new { claimKey = "GRw_far" }, new { claimKey = "GRw_none" }, new { rewards = new[] { Money("GM", 1) } }, present];
        Assert.All(bad, args => Assert.Equal("UnknownReward", player.Refusal("ClaimRewards", args)));
        player.WinNext();
        Assert.Equal(["inventory"], KeysOf(player.RunWithRetry("ClaimRewards", present)));
        Assert.Equal((3, Now.AddMinutes(30)), (player.CountOf(Stapler), player.Item(Hearts)!.Expiration));
    }

    [Theory]
    [InlineData(-5, "GM", "InvalidArgument"), InlineData(5, "RP", "InvalidArgument"), InlineData(21, "GM", "NotEnoughCurrency")]
    public void A_premium_answer_with_an_invalid_or_unaffordable_price_is_refused(int cost, string currencyCode, string refusal) =>
        Assert.Equal(refusal, NewPlayer().Refusal("PurchasePremiumChoice", new { cost, currencyCode, isApartmentPurchase = false }));

    [Fact]
    public void An_apartment_charges_its_own_price_once_and_comes_with_its_furniture()
    {
        const string Window = "ENV_APT01_V01_Window";
        var player = NewPlayer();
        player.SaveData("Customisation", new { ObjVer = 4, OfficeItems = new { a = 1 } });
        var missing = new { missingItems = new[] { Window, "ENV_APT01_V00_Wall", "ENV_APT01_V03_Wall", "vx_gift_credits_20", "nothing" } };
        player.Run("GrantMissingEnvironmentItems", missing);
        Assert.Equal(["ENV_APT01_V00_Wall"], player.Inventory.Inventory!.Select(item => item.ItemId));

        object Choice(int apartmentID) =>
            new { cost = 0, isApartmentPurchase = true, apartmentID, customizationData = new { ObjVer = 99, HomeItems = new { b = 2 } } };
        Assert.Equal("UnknownItem", player.Refusal("PurchasePremiumChoice", Choice(7)));
        Assert.Equal("NotEnoughCurrency", player.Refusal("PurchasePremiumChoice", Choice(2)));
        player.Run("PurchasePremiumChoice", Choice(1));
        player.Run("PurchasePremiumChoice", Choice(1));
        Assert.Equal((0, 1), (player.Credits, player.CountOf(Window)));
        Assert.Equal("""{"ObjVer":4,"OfficeItems":{"a":1},"HomeItems":{"b":2}}""", player.LoadData("Customisation").ToText());
        Assert.Equal("NotEnoughCurrency", player.Refusal("PurchasePremiumChoice", Choice(2)));

        Player.ResultOf(player.Api.ConsumeItemAsync(player.Item(Window)!.ItemInstanceId!, 1));
        player.Run("GrantMissingEnvironmentItems", missing);
        Assert.Equal(1, player.CountOf(Window));
    }
}
