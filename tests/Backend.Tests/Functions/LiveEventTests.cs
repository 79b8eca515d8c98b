namespace Backend.Tests.Functions;

public sealed class LiveEventTests : ServerTest
{
    const string Cascade = "CascadeEvent", Progression = "ProgressionEvent", Pass = "SeasonPass";

    static JObject Update(Player player, string? tryEnd = null) => player.Run("UpdateEvents", new { tryEnd });

    static string Running(JObject answer) =>
        string.Join(" ", answer.Properties().Select(part => (string?)part.Value["ProgressionEventID"]).OfType<string>());

    static string[] Paid(JObject answer) => [.. answer["returnData"]!["paid"]!.Values<string>()!];

    static string[] Leaders(JObject answer) =>
        [.. answer["competitionLeaderboard"]!["leaderboardEntries"]!.Select(entry => $"{entry["name"]} {entry["score"]}")];

    void Change(string eventId, string member, JToken value) =>
        Edit(ServerContent.SettingsFile, json => json.SelectToken($"..progressionEvents[?(@.eventID == '{eventId}')]")![member] = value);

    [Theory]
    [InlineData(15, 2, 0, ""), InlineData(30, 1, 0, ""), InlineData(16, 2, 0, "Exhibits"), InlineData(24, 2, 3, "Exhibits CourtTerm")]
    [InlineData(18, 2, 4, "LostProperty"), InlineData(18, 2, 6, "LostProperty"), InlineData(18, 2, 7, "Exhibits")]
    public void Events_start_by_weekday_level_and_chapter(int level, int chapter, int daysAfterMonday, string running)
    {
        Now = Now.AddDays(daysAfterMonday);
        Assert.Equal(running, Running(Update(PlayerAt(level, chapter))));
    }

    [Fact]
    public void A_win_scores_only_in_running_events_and_claims_their_rewards_on_request()
    {
        var player = PlayerAt(29, chapter: 2);
        player.WinNext(new { CascadeEventGivenPoints = 500 });
        Assert.Equal("2026-01-08T23:59:59Z", (string?)Update(player)["CascadeEventUserData"]!["ProgressionEventEndTime"]);
        var core = player.WinNext(new { CascadeEventGivenPoints = 45, AddProgressionEventPoints = true, LevelDifficulty = 3 })["coreData"]!;
        Assert.Equal((45, 3, null), ((int)core["PEGPts"]!, (int)core["SPPts"]!, core["PEPts"]));

        var claim = player.WinOf(31, new { CascadeEventGivenPoints = 60, CascadeClaimArgs = new { eventArchetype = Cascade } });
        var answer = player.RunWithRetry("CompleteMatch3Level", claim);
        Assert.Equal(1, (int)answer["CascadeEventUserData"]!["ProgressionEventCurrentClaim"]!);
        Assert.Equal((200 + 3 * 50 + 100 + 50, 1), (player.Coins, player.CountOf("booster_rockets")));
        Assert.Equal(705, (int)player.WinNext(new { CascadeEventGivenPoints = 99_999 })["coreData"]!["PEGPts"]!);
    }

    [Fact]
    public void An_expired_event_pays_unclaimed_rewards_and_keeps_its_decorations_for_the_next()
    {
        var player = PlayerAt(18, chapter: 2);
        Now = Now.AddDays(4);
        Update(player);
        for (int win = 0; win < 4; win++) player.WinNext();
        Assert.Empty(Paid(Update(player, Progression)));

        Now = Now.AddDays(3);
        Assert.Equal(5, (int)player.WinNext()["coreData"]!["PEPts"]!);
        var ended = player.RunWithRetry("UpdateEvents", new { tryEnd = Progression });
        Assert.Equal(["vx_gift_coins_050", "vx_gift_stapler"], Paid(ended));
        Assert.Equal(("Exhibits", 1), (Running(ended), player.CountOf(Stapler)));

        Now = Now.AddDays(4);
        var again = Update(player, Cascade);
        Assert.Equal(("LostProperty", 0), (Running(again), (int)again["coreData"]!["PEPts"]!));
        Assert.Equal(19, (int)Assert.Single(again["ProgressionEventUserData"]!["EarnedDecorations"]!)["decorationSlotID"]!);
    }

    [Theory]
    [InlineData(true, "Exhibits"), InlineData(false, "")]
    public void An_event_completed_early_returns_the_next_week_only_if_it_repeats(bool canRepeat, string nextWeek)
    {
        Change("Exhibits", "canRepeat", canRepeat);
        var player = PlayerAt(16, chapter: 2);
        Update(player);
        player.WinNext(new { CascadeEventGivenPoints = 600 });
        player.RunWithRetry("ClaimEventRewards", new { eventArchetype = Cascade });
        Assert.Equal((25, 2), (player.Credits, player.Inventory.Inventory!.Count(item => item.ItemClass == "style-item")));
        Assert.Equal("", Running(Update(player, Cascade)));
        Now = Now.AddDays(7);
        Assert.Equal(nextWeek, Running(Update(player)));
    }

    [Fact]
    public void The_season_pass_pays_premium_and_grand_prizes_only_if_bought_and_ends_only_by_time()
    {
        var player = PlayerAt(24, chapter: 1);
        player.Buy("vx_bundle_seasonpass_consumable");
        player.Run("ClaimPremiumSeasonPass");
        player.SaveData("Narrative", new { StoryChapter = 2 });
        Update(player);
        SetCore(player, new { SPPts = 61 });
        player.Run("ClaimEventRewards", new { eventArchetype = Pass });
        Assert.Equal((650, 25), (player.Coins, player.Credits));
        Assert.Empty(Paid(Update(player, Pass)));

        Assert.True((bool)player.RunWithRetry("ClaimPremiumSeasonPass")["SeasonPassUserData"]!["PremiumActivated"]!);
        var chest = player.RunWithRetry("ClaimEventRewards", new { eventArchetype = Pass })["SeasonPassUserData"]!;
        Assert.Equal((650 + 600 + 2 * 150, 85), (player.Coins, player.Credits));
        Assert.Equal((9, 2), ((int)chest["PremiumCurrentClaim"]!, (int)chest["GrandPrizesClaimed"]!));

        SetCore(player, new { SPPts = 65 });
        Now = Now.AddDays(14);
        var next = Update(player, Pass);
        Assert.Equal(["vx_gift_coins_150"], Paid(next));
        chest = next["SeasonPassUserData"]!;
        Assert.Equal(("CourtTerm", false), ((string?)chest["ProgressionEventID"], (bool)chest["PremiumActivated"]!));
    }

    [Fact]
    public void The_weekly_competition_ranks_a_player_among_the_neighbours_and_pays_once()
    {
        Assert.Equal(["coreData"], KeysOf(PlayerAt(LastLevel).Run("JoinCompetition")));
        var player = PlayerAt(LastLevel + 1, core: new { FirstName = "Ada" });
        Assert.Equal("2026-01-11T23:59:59Z#1", (string?)player.RunWithRetry("JoinCompetition")["coreData"]!["CMGroup"]);
        Now = Now.AddDays(1.4);
        for (int win = 0; win < 30; win++) player.WinEndless();
        Assert.Equal(["Ada 30", "Joon (story) 8", "Ines (story) 5"], Leaders(player.Run("GetCompetitionLeaderboard"))[..3]);
        Assert.Equal("TooEarly", player.Refusal("ClaimCompetitionRewards"));

        Now = Now.AddDays(10);
        for (int win = 0; win < 10; win++) player.WinEndless();
        Assert.Equal(["Joon (story) 38", "Ada 30"], Leaders(player.Run("JoinCompetition"))[..2]);
        var core = player.RunWithRetry("ClaimCompetitionRewards")["coreData"]!;
        Assert.Equal((30, null, 0), (player.Credits, (string?)core["CMGroup"], (int)core["CMpts"]!));
        Assert.Empty(Leaders(player.Run("GetCompetitionLeaderboard")));
        Assert.Equal("2026-01-18T23:59:59Z#1", (string?)player.Run("JoinCompetition")["coreData"]!["CMGroup"]);
    }

    [Fact]
    public void Competition_groups_fill_in_turn_and_ranks_go_by_score_then_time_even_after_claims()
    {
        Server.Options = Server.Options with { Neighbours = false };
        Change("Competition", "maxGroupPlayerCount", 2);
        Player[] players = [PlayerAt(LastLevel + 1), PlayerAt(LastLevel + 1), PlayerAt(LastLevel + 1)];
        Assert.Equal("112", string.Concat(players.Select(player => ((string)player.Run("JoinCompetition")["coreData"]!["CMGroup"]!)[^1])));
        players[1].WinEndless();
        Now = Now.AddSeconds(1);
        players[0].WinEndless();

        Now = new(2026, 1, 11, 23, 55, 0, DateTimeKind.Utc);
        Assert.Equal(["coreData"], KeysOf(PlayerAt(LastLevel + 1).Run("JoinCompetition")));
        Now = Now.AddHours(1);
        players[1].Run("ClaimCompetitionRewards");
        players[0].Run("ClaimCompetitionRewards");
        Assert.Equal((30, 40), (players[0].Credits, players[1].Credits));
    }

    [Fact]
    public void A_developer_can_add_rivals_and_end_the_competition_and_join_again() => AsDeveloper(() =>
    {
        var player = NewPlayer();
        player.Save("CoreData", new { Match3Level = LastLevel + 1, ELevel = 1 });
        player.Run("JoinCompetition");
        Assert.Equal(["Bot 90", "Bot 50"], Leaders(player.Run("CompetitionModeAddBot", new { botScore = new[] { 50, 90 } }))[..2]);
        Assert.Equal("2026-01-05T12:00:00Z#1", (string?)player.Run("CompetitionModeEndEvent")["coreData"]!["CMGroup"]);
        player.Run("ClaimCompetitionRewards");
        Assert.Equal("2026-01-11T23:59:59Z#2", (string?)player.Run("JoinCompetition")["coreData"]!["CMGroup"]);
    });
}
