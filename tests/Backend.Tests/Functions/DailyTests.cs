namespace Backend.Tests.Functions;

public sealed class DailyTests : ServerTest
{
    /// <summary>
    /// Saves goals with this amount left, and claims them. Ids start with their generator's name, except for story goals.
    /// </summary>
    /// <param name="drawn">The day of the list; today by default.</param>
    JObject Claim(Player player, int left, string[] ids, DateTime? drawn = null)
    {
        long version = (long)player.Run("ClaimGoals", new { goals = Array.Empty<object>() })["goalData"]!["ObjVer"]!;
        player.Save("Goals", new { ObjVer = version + 1, GoalDate = drawn ?? Now.Date, Goals = ids.Select(Id => new { Id, Amt = left }) });
        var sent = ids.Select(id => new { id, generatorId = $"goals/{(char.IsDigit(id[0]) ? "chapter" : id.Split(' ')[0])}" });
        return player.Run("ClaimGoals", new { goals = sent });
    }

    JToken Claim(Player player, int left, params string[] ids) => Claim(player, left, ids, null)["goalData"]!;

    [Fact]
    public void Daily_rewards_and_milestones_pay_for_thirty_days_and_then_restart()
    {
        var player = NewPlayer();
        var states = new List<JToken>();
        for (int day = 0; day < 30; day++)
        {
            player.Run("ClaimDailyReward", new { rewardIndex = 6, doubleRewards = day == 0 });
            Now = Now.AddHours(23);
            states.Add(player.Run("ClaimDailyReward", new { rewardIndex = 6, doubleRewards = false })["secondaryData"]!["DailyReward"]!);
            Now = Now.AddMinutes(59.5);
        }
        Assert.Equal((200 + 100 + 4 * 500 + 100, 20 + 4 * 8 + 35), (player.Coins, player.Credits));
        Assert.Equal((5, 2), (player.CountOf("booster_rockets"), player.CountOf("booster_rainbowBlaster")));
        Assert.Equal([(6, 6), (7, 0), (8, 1), (0, 0)], ((int[])[5, 6, 7, 29]).Select(day => Progress(states[day])));

        static (int, int) Progress(JToken state) => ((int)state["DayAmt"]!, state["ClaimedRewards"]!.Count());
    }

    [Theory]
    [InlineData(false, 22 * 60 + 28, 22), InlineData(false, 22 * 60 + 29, 24), InlineData(true, 238, 22), InlineData(true, 239, 24)]
    public void Free_and_ad_store_gifts_have_separate_waiting_times(bool watchedAd, int minutes, int credits)
    {
        var player = NewPlayer();
        player.Run("ClaimStoreDailyReward", new { watchedAd });
        Now = Now.AddMinutes(minutes);
        player.Run("ClaimStoreDailyReward", new { watchedAd });
        Assert.Equal(credits, player.Credits);
        player.Run("ClaimStoreDailyReward", new { watchedAd = !watchedAd });
        Assert.Equal(credits + 2, player.Credits);
    }

    [Fact]
    public void A_daily_goal_pays_only_when_finished_and_once_a_day_per_category()
    {
        var player = NewPlayer();
        Assert.Equal(2, Claim(player, left: 1, "colour", "unknown")["Goals"]!.Count());
        Assert.Equal(200, player.Coins);

        var answer = Claim(player, left: 0, ["colour", "levels", "bombs"], null);
        Assert.Equal(["colour", "bombs"], answer["returnData"]!["paid"]!.Values<string>());
        Assert.Equal((290, 3, 0), (player.Coins, (int)answer["goalData"]!["Points"]!, answer["goalData"]!["Goals"]!.Count()));
        Now = Now.AddDays(1);
        Claim(player, left: 0, "colour");
        Assert.Equal(320, player.Coins);
    }

    /// <summary>Each case: how many days ago each list was drawn, in the order of the claims, and how many are paid.</summary>
    [Theory]
    [InlineData(new[] { 1, 0 }, 2), InlineData(new[] { 7, 0 }, 2), InlineData(new[] { 7, 1, 0 }, 2)]
    [InlineData(new[] { 0, 1 }, 1), InlineData(new[] { -365, 0 }, 1)]
    public void A_daily_goal_pays_at_most_once_each_for_todays_and_yesterdays_list(int[] daysAgo, int paid)
    {
        var player = NewPlayer();
        foreach (int days in daysAgo) Claim(player, left: 0, ["colour"], Now.Date.AddDays(-days));
        Assert.Equal(200 + 30 * paid, player.Coins);
    }

    [Fact]
    public void Each_story_goal_pays_once_and_only_for_a_task_the_player_has_started()
    {
        var player = NewPlayer();
        Give(player, "ST", 9);
        foreach (string taskID in (string[])["0-0", "1-0", "2-0"]) player.Run("StartTask", new { taskID, cost = 3 });
        string[] reached = ["0_0-0", "1_1-0", "2_2-0"], invented = ["0_0-1", "1_0-0", "02_2-0", "9_9-9"];
        var left = Claim(player, left: 1, [.. reached, .. invented])["Goals"]!;
        Assert.Equal((200 + 3 * 60, invented.Length), (player.Coins, left.Count()));
        Assert.Empty(Claim(player, left: 1, reached)["Goals"]!);
        Assert.Equal(380, player.Coins);
    }

    [Fact]
    public void Goal_points_win_each_prize_once_and_the_last_prize_starts_a_new_round()
    {
        var player = NewPlayer();
        JToken goals = new JObject();
        for (int day = 0; day < 4; day++, Now = Now.AddDays(1)) goals = Claim(player, left: 0, "colour", "bombs", "earn", "task");
        Assert.Equal((0, 1), ((int)goals["Points"]!, (int)goals["Completions"]!));
        Assert.Equal((200 + 20 * 30 + 150, 25, 1), (player.Coins, player.Credits, player.CountOf("booster_homing")));
    }

    /// <summary>The game shows the result of its own draw, and must get exactly that.</summary>
    [Theory]
    [InlineData(0, "020"), InlineData(1, "001"), InlineData(6, "033")]
    public void The_server_draws_the_same_goal_prizes_as_the_game(int completions, string drawn)
    {
        var steps = ((string[])["012", "0123", "01234"]).Select(prizes => new GoalPrize(0, [.. prizes.Select(prize => $" {prize}")]));
        Assert.Equal(drawn, string.Concat(ClaimGoals.DrawPrizes([.. steps], completions)));
    }
}
