namespace Backend.Tests.Functions;

public sealed class DailyTests : ServerTest
{
    /// <summary>Saves goals with so much left to do, and claims them. A goal's id begins with its generator's name.</summary>
    static JToken Claim(Player player, int left, params string[] ids)
    {
        long version = (long)player.Run("ClaimGoals", new { goals = Array.Empty<object>() })["goalData"]!["ObjVer"]!;
        player.Save("Goals", new { ObjVer = version + 1, Goals = ids.Select(Id => new { Id, Amt = left }) });
        return ClaimUnsaved(player, ids);
    }

    static JToken ClaimUnsaved(Player player, params string[] ids) =>
        player.Run("ClaimGoals", new { goals = ids.Select(id => new { id, generatorId = $"goals/{id.Split(' ')[0]}" }) })["goalData"]!;

    [Fact]
    public void Thirty_days_pay_the_round_of_rewards_and_the_milestones_and_begin_anew()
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
    public void The_stores_gifts_each_have_their_wait(bool watchedAd, int minutes, int credits)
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
    public void A_daily_goal_pays_when_it_is_saved_as_finished_and_its_category_once_a_day()
    {
        var player = NewPlayer();
        Assert.Equal(2, Claim(player, left: 1, "colour", "unknown")["Goals"]!.Count());
        ClaimUnsaved(player, "levels");
        Assert.Equal(200, player.Coins);

        var goals = Claim(player, left: 0, "colour", "levels", "bombs");
        Assert.Equal((290, 3, 0), (player.Coins, (int)goals["Points"]!, goals["Goals"]!.Count()));
        Now = Now.AddDays(1);
        Claim(player, left: 0, "colour");
        Assert.Equal(320, player.Coins);
    }

    [Fact]
    public void A_goal_that_midnight_took_from_the_list_still_pays_for_yesterday()
    {
        var player = NewPlayer();
        Claim(player, left: 0, "bombs");
        Now = Now.Date.AddDays(1).AddMinutes(9);
        ClaimUnsaved(player, "colour", "levels", "combine");
        Assert.Equal(290, player.Coins);
        Claim(player, left: 0, "colour");
        Assert.Equal(320, player.Coins);
    }

    [Fact]
    public void A_story_goal_pays_once_and_a_third_of_one_day_waits_for_the_next()
    {
        var player = NewPlayer();
        var waiting = Claim(player, left: 1, "chapter 2", "chapter 3", "chapter 4")["Goals"]!;
        Assert.Equal((320, "chapter 4"), (player.Coins, (string?)Assert.Single(waiting)["Id"]));
        Now = Now.AddDays(1);
        Claim(player, left: 1, "chapter 2", "chapter 4");
        Assert.Equal(380, player.Coins);
    }

    [Fact]
    public void Points_win_each_prize_of_a_round_once_and_the_last_begins_the_next()
    {
        var player = NewPlayer();
        JToken goals = new JObject();
        for (int day = 0; day < 4; day++, Now = Now.AddDays(1)) goals = Claim(player, left: 0, "colour", "bombs", "earn", "task");
        Assert.Equal((0, 1), ((int)goals["Points"]!, (int)goals["Completions"]!));
        Assert.Equal((200 + 20 * 30 + 150, 25, 1), (player.Coins, player.Credits, player.CountOf("booster_homing")));
    }

    /// <summary>The game shows its own draw, and must get what it showed.</summary>
    [Theory]
    [InlineData(0, "020"), InlineData(1, "001"), InlineData(6, "033")]
    public void Prizes_are_drawn_as_the_game_draws_them(int completions, string drawn)
    {
        var steps = ((string[])["012", "0123", "01234"]).Select(prizes => new GoalPrize(0, [.. prizes.Select(prize => $" {prize}")]));
        Assert.Equal(drawn, string.Concat(ClaimGoals.DrawPrizes([.. steps], completions)));
    }
}
