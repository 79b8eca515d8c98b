namespace Backend.Tests.Functions;

public sealed class LevelTests : ServerTest
{
    long InMinutes(int minutes) => new DateTimeOffset(Now.AddMinutes(minutes)).ToUnixTimeSeconds();

    [Fact]
    public void A_win_pays_one_star_capped_coins_and_the_levels_own_rewards()
    {
        var player = PlayerAt(30);
        var answer = player.WinNext(new { CoinsEarned = 1_000_000, Rewards = new[] { new { Type = 0, Id = "GM", Amount = 500 } } });
        Assert.Equal(["coreData", "inventory"], KeysOf(answer));
        Assert.Equal((1300, 20, 1), (player.Coins, player.Credits, player.Stars));
        Assert.Equal((31, 1100), ((int)answer["coreData"]!["Match3Level"]!, (int)answer["coreData"]!["TotalCoinsEarned"]!));

        player.Run("DoubleMatch3Reward");
        player.Run("DoubleMatch3Reward");
        Assert.Equal(2300, player.Coins);
        Configure("match3_reward_doubler_enabled", false);
        Assert.Equal("Locked", player.Refusal("DoubleMatch3Reward"));
    }

    [Theory]
    [InlineData(5, 6, "{}", "WrongLevel"), InlineData(5, 0, "{}", "WrongLevel")]
    [InlineData(5, 5, "{CoinsEarned: -1}", "InvalidArgument"), InlineData(5, 5, "{CoinsEarned: 3000000000}", "InvalidArgument")]
    [InlineData(5, 5, "{Streak: 'one'}", "InvalidArgument"), InlineData(5, 5, "{LivesData: {rechargeTimes: [1.5]}}", "InvalidArgument")]
    [InlineData(5, 4, "{}", null)]
    public void Only_a_valid_win_of_the_next_level_is_paid(int next, int won, string changes, string? refusal)
    {
        var player = PlayerAt(next);
        Assert.Equal(refusal, player.Refusal("CompleteMatch3Level", player.WinOf(won, JObject.Parse(changes))));
        Assert.Equal((200, 0, next), (player.Coins, player.Stars, (int)player.Core["Match3Level"]!));
    }

    [Fact]
    public void A_win_streak_grows_by_one_per_win_and_restarts_when_the_game_reports_zero()
    {
        var player = NewPlayer();
        int[] sent = [50, 1, 50, 0];
        Assert.Equal([1, 2, 3, 1], sent.Select(Streak => (int)player.WinNext(new { Streak })["coreData"]!["Streak"]!));
    }

    [Fact]
    public void A_win_returns_the_life_and_a_recharge_is_sold_only_if_lives_are_missing()
    {
        var player = NewPlayer();
        var LivesData = new { extraLives = 0, rechargeTimes = new[] { InMinutes(-5), InMinutes(20), InMinutes(45) } };
        var lives = player.WinNext(new { AddLife = true, LivesData })["coreData"]!["Lives"]!;
        Assert.Equal([InMinutes(-5), InMinutes(20)], lives["rechargeTimes"]!.Values<long>());

        Give(player, "GM", 20);
        Assert.Empty(player.Run("RechargeLives")["coreData"]!["Lives"]!["rechargeTimes"]!);
        player.Run("RechargeLives");
        Assert.Equal(20, player.Credits);
    }

    [Theory]
    [InlineData(15, 0, 0, 0), InlineData(16, 0, 0, 4), InlineData(40, 118, 0, 120), InlineData(39, 0, 38, 0), InlineData(40, 0, 38, 4)]
    public void The_piggy_bank_fills_once_its_level_is_reached_and_pauses_after_being_opened(int level, int held, int brokenAt, int after)
    {
        var player = PlayerAt(level, core: new { PiggyBank = held, ClaimedPiggyBankLvl = brokenAt });
        Assert.Equal(after, (int)player.WinNext()["coreData"]!["PiggyBank"]!);
    }

    [Fact]
    public void Endless_levels_open_after_the_last_level_and_pay_medals_instead_of_stars()
    {
        var player = PlayerAt(LastLevel);
        Assert.Equal("Locked", player.Refusal("CompleteEndlessLevel", player.WinOf(1)));
        player.WinNext();
        Assert.Equal("WrongLevel", player.Refusal("CompleteMatch3Level", player.WinOf(LastLevel + 1)));
        player.WinEndless();
        var core = player.Run("CompleteEndlessLevel", player.WinOf(1))["coreData"]!;
        Assert.Equal((2, 1, 1, 300), ((int)core["ELevel"]!, (int)core["ECumul"]!, player.Stars, player.Coins));
        Assert.Equal("WrongLevel", player.Refusal("CompleteEndlessLevel", player.WinOf(3)));
    }

    [Fact]
    public void Each_continue_costs_more_up_to_a_maximum_price()
    {
        var player = NewPlayer();
        Assert.Equal("NotEnoughCurrency", player.Refusal("ContinueLevel", new { continueCount = 2 }));
        Give(player, "GM", 40);
        player.Run("ContinueLevel", new { continueCount = 1 });
        player.Run("ContinueLevel", new { continueCount = 9 });
        Assert.Equal(60 - 18 - 35, player.Credits);
    }

    [Fact]
    public void A_lesson_gives_its_booster_only_if_none_is_left_and_at_most_three_times()
    {
        var player = NewPlayer();
        Assert.Equal("UnknownItem", player.Refusal("GrantFTUEItem", new { itemId = "vx_coinpack_six" }));
        var counts = new List<int>();
        for (int time = 0; time < 4; time++)
        {
            player.Run("GrantFTUEItem", new { itemId = Stapler });
            player.Run("GrantFTUEInGameBooster", new { boosterId = Stapler });
            counts.Add(player.CountOf(Stapler));
            if (player.Item(Stapler) is { } item) Player.ResultOf(player.Api.ConsumeItemAsync(item.ItemInstanceId!, 1));
        }
        Assert.Equal([1, 1, 1, 0], counts);
    }
}
