using System.Globalization;

namespace Backend.Tests.Functions;

public sealed class ClockTests : ServerTest
{
    [Fact]
    public void Waiting_times_stay_normal_after_a_start_with_the_clock_a_year_ahead()
    {
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        var rightTime = Now;
        Now = Now.AddYears(1);
        player = new(Transport, player.Secret);
        Assert.Equal("gift of ines, request of joon", Mail());
        player.Run("RequestGift", new { friendId = "samira" });
        TakePresents();
        Assert.Contains("Exhibits", JoinEvents());
        AsDeveloper(SaveAsOlderVersion);
        player.WinEndless();

        Now = rightTime;
        player = new(Transport, player.Secret);
        Assert.Equal("gift of ines, gift of samira, request of joon", Mail());
        Assert.Equal("2026-01-09T11:59:59Z", (string?)player.LoadData("CascadeChests")["ProgressionEventEndTime"]);
        Assert.Equal(("2026-01-11T23:59:59Z#1", 1), ((string?)player.Core["CMGroup"], (int)player.Core["CMpts"]!));
        int credits = player.Credits;
        TakePresents();
        Assert.Equal(credits, player.Credits);

        Now = Now.AddDays(1);
        TakePresents();
        Assert.Equal(credits + 2, player.Credits);
        Assert.Equal("gift of ines, gift of joon, gift of samira, request of joon, request of kit", Mail());
        long asked = (long)player.Run("RequestGift", new { friendId = "samira" })["giftedLives"]!["requestedTimestamps"]!["samira"]!;
        Assert.Equal(new DateTimeOffset(Now).ToUnixTimeSeconds(), asked);

        Now = rightTime.AddDays(7);
        Assert.Contains("Exhibits", JoinEvents());

        string Mail() => string.Join(", ", MailTests.Letters(player).Split(", ").Order());

        void TakePresents()
        {
            player.Run("ClaimDailyReward", new { rewardIndex = 0, doubleRewards = false });
            player.Run("ClaimStoreDailyReward", new { watchedAd = false });
        }

        // It didn't record when an event began.
        void SaveAsOlderVersion()
        {
            var chest = player.LoadData("CascadeChests");
            Assert.True(chest.Remove("ProgressionEventStartTime"));
            player.SaveData("CascadeChests", chest);
        }

        string JoinEvents()
        {
            player.Run("JoinCompetition");
            player.Run("UpdateEvents", new { tryEnd = "CascadeEvent" });
            return $"{player.Run("UpdateEvents")["CascadeEventUserData"]!["ProgressionEventID"]}";
        }
    }

    [Fact]
    public void A_start_with_the_clock_years_behind_keeps_the_pass_and_the_competition()
    {
        Server.Options = Server.Options with { EarliestTime = Now.AddMonths(-1) };
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        player.Buy("vx_bundle_seasonpass_consumable");
        player.Run("UpdateEvents");
        player.Run("ClaimPremiumSeasonPass");
        player.Run("JoinCompetition");
        player.WinEndless();
        var (pass, group) = (player.LoadData("SeasonPassChests"), player.Core["CMGroup"]);
        Assert.True((bool)pass["PremiumActivated"]!);

        var rightTime = Now;
        Now = new(2015, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        player = new(Transport, player.Secret);
        Now = rightTime.AddHours(1);
        player = new(Transport, player.Secret);
        Assert.Equal($"{pass} {group} 1", $"{player.LoadData("SeasonPassChests")} {player.Core["CMGroup"]} {player.Core["CMpts"]}");
    }

    /// <param name="buysThen">Whether first class is bought while the clock is ahead.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void Events_and_timed_items_that_ended_only_because_the_clock_was_ahead_resume(bool buysThen)
    {
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        player.Run("RedeemPromoCode", new { promoCode = "HEARSAY" });
        player.Run("UpdateEvents");
        if (!buysThen) BuyFirstClass();
        player.Run("JoinCompetition");
        player.WinEndless();
        SetCore(player, new { SPPts = 7 });
        player.Run("ClaimEventRewards", new { eventArchetype = "SeasonPass" });
        var (before, letters) = (Describe(), MailTests.Letters(player).Split(", "));
        Assert.StartsWith($"12:30, {!buysThen} 0 7 2026-01-19T12:00:00Z, 2026-01-11T23:59:59Z#1 1", before);

        var rightTime = Now;
        Now = Now.AddYears(1);
        player = new(Transport, player.Secret);
        player.Run("UpdateEvents", new { tryEnd = "SeasonPass" });
        player.Run("ClaimCompetitionRewards");
        player.Run("JoinCompetition");
        Assert.StartsWith(", False -1 0", Describe());
        if (buysThen) BuyFirstClass();
        Assert.Empty(letters.Intersect(MailTests.Letters(player).Split(", ")));

        Now = rightTime;
        player = new(Transport, player.Secret);
        player.Run("UpdateEvents");
        Assert.Equal(before.Replace("False", "True"), Describe());
        Assert.Empty(letters.Except(MailTests.Letters(player).Split(", ")));

        Now = Now.AddYears(1);      // as if this had been right, and the clock behind since
        player = new(Transport, player.Secret);
        Assert.StartsWith($", {buysThen} -1 0", Describe());

        void BuyFirstClass()
        {
            player.Buy("vx_bundle_seasonpass_consumable");
            player.Run("ClaimPremiumSeasonPass");
        }

        string Describe()
        {
            var (pass, core) = (player.LoadData("SeasonPassChests"), player.Core);
            return $"{player.Item(Hearts)?.Expiration:HH:mm}, {pass["PremiumActivated"]} {pass["ProgressionEventCurrentClaim"]} "
                + $"{core["SPPts"]} {pass["ProgressionEventEndTime"]}, {core["CMGroup"]} {core["CMpts"]}";
        }
    }

    /// <param name="hadOthers">Whether a pass, an event and a week came before the current ones.</param>
    /// <param name="daysBack">For each start in turn. The current ones began four hours ago.</param>
    /// <param name="medals">Excludes those for which a wrong week has already paid its prize.</param>
    /// <param name="isLate">Whether the clock is corrected only while the game is running.</param>
    [Theory]
    [InlineData(false, "3", 6, false), InlineData(false, "20", 6, true), InlineData(false, "40 60", 7, false)]
    [InlineData(false, "60 40", 1, false), InlineData(true, "3", 6, true), InlineData(true, "0.5", 6, true)]
    [InlineData(true, "9 10 8", 8, false), InlineData(true, "13 5", 1, false)]
    public void Events_cut_short_because_the_clock_was_behind_are_restored(bool hadOthers, string daysBack, int medals, bool isLate)
    {
        Now = Now.AddDays(-14);
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        if (hadOthers) PlayAtHome(wins: 9);
        Now = Now.AddDays(14);
        PlayAtHome(wins: 4);
        player.Buy("vx_bundle_seasonpass_consumable");
        player.Run("ClaimPremiumSeasonPass");
        player.Run("ClaimEventRewards", new { eventArchetype = "SeasonPass" });
        Assert.Equal(Expected(wins: 4, medals: 4), Describe());
        int credits = player.Credits;

        var rightTime = Now = Now.AddHours(4);
        double[] wrongStarts = [.. daysBack.Split(' ').Select(days => double.Parse(days, CultureInfo.InvariantCulture))];
        foreach (double days in wrongStarts)
        {
            Now = rightTime.AddDays(-days);
            player = new(Transport, player.Secret);
            PlayAtHome(wins: 1);
        }
        Now = rightTime.AddHours(1);
        if (!isLate) player = new(Transport, player.Secret);
        PlayAtHome(wins: 1);
        Assert.Equal(Expected(wins: 4 + wrongStarts.Length + 1, medals), Describe());
        if (wrongStarts.Length == 1) Assert.Equal(credits, player.Credits);     // no earlier pass or week has paid again

        // Completed Exhibits don't start again in the same week.
        player.Run("CompleteEndlessLevel", player.WinOf((int)player.Core["ELevel"]!, new { CascadeEventGivenPoints = 600 }));
        player.Run("ClaimEventRewards", new { eventArchetype = "CascadeEvent" });
        var ended = player.Run("UpdateEvents", new { tryEnd = "CascadeEvent" });
        Assert.Null((string?)ended["CascadeEventUserData"]!["ProgressionEventID"]);

        void PlayAtHome(int wins)
        {
            // Either call may be the first after the clock is corrected.
            if (hadOthers) EndWeek();
            foreach (string kind in new[] { "CascadeEvent", "SeasonPass" }) player.Run("UpdateEvents", new { tryEnd = kind });
            if (!hadOthers) EndWeek();
            for (int win = 0; win < wins; win++) player.WinEndless();
        }

        void EndWeek()
        {
            if (player.Refusal("ClaimCompetitionRewards") == null) player.Run("JoinCompetition");
        }

        static string Expected(int wins, int medals) =>
            $"True {3 * wins} 2026-01-19T12:00:00Z, 2026-01-08T23:59:59Z, 2026-01-11T23:59:59Z#1 {medals}";

        string Describe()
        {
            var (pass, exhibits, core) = (player.LoadData("SeasonPassChests"), player.LoadData("CascadeChests"), player.Core);
            return $"{pass["PremiumActivated"]} {core["SPPts"]} {pass["ProgressionEventEndTime"]}, "
                + $"{exhibits["ProgressionEventEndTime"]}, {core["CMGroup"]} {core["CMpts"]}";
        }
    }

    /// <summary>Otherwise it would come back once the clock passed its start, in place of the next one.</summary>
    /// <param name="isFirst">Whether no event was running yet when the clock was ahead.</param>
    [Theory, InlineData(true, 16), InlineData(false, 8)]
    public void An_event_started_while_the_clock_was_ahead_does_not_replace_a_later_one(bool isFirst, int daysAhead)
    {
        string[] kinds = ["ProgressionEvent", "CascadeEvent", "SeasonPass"];
        Player player = PlayerAt(LastLevel + 1, chapter: 2), other = PlayerAt(LastLevel + 1, chapter: 2);
        if (!isFirst) PlayAll();
        Now = Now.AddDays(daysAhead);
        player = new(Transport, player.Secret);
        foreach (string kind in kinds) player.Run("UpdateEvents", new { tryEnd = kind });
        Now = Now.AddDays(-daysAhead);
        for (int day = 0; day < 30; day++)
        {
            PlayAll();
            Assert.Equal(Describe(other), Describe(player));
            Now = Now.AddDays(1);
        }

        void PlayAll() => (player, other) = (Play(player), Play(other));

        Player Play(Player who)
        {
            who = new(Transport, who.Secret);
            foreach (string kind in kinds)
            {
                who.Run("UpdateEvents", new { tryEnd = kind });
                who.Run("CompleteEndlessLevel", who.WinOf((int)who.Core["ELevel"]!, new { CascadeEventGivenPoints = 60 }));
                who.Run("ClaimEventRewards", new { eventArchetype = kind });
            }
            return who;
        }

        static string Describe(Player who) =>
            $"{who.Core["PEPts"]} {who.Core["PEGPts"]} {who.Core["SPPts"]} points, {who.Coins} coins, {who.Credits} credits";
    }

    [Fact]
    public void A_finished_competition_pays_before_one_joined_with_the_clock_ahead_resumes()
    {
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        foreach (int day in new[] { 0, 15, 1, 7 }) player = CompeteOn(day, player);
        int credits = player.Credits;
        player = CompeteOn(day: 16, player);        // in the week of day 15
        Assert.True(player.Credits > credits);
        Assert.Equal(1, (int)player.Core["CMpts"]!);
    }

    [Fact]
    public void A_week_joined_with_the_clock_ahead_pays_no_second_prize_once_it_is_over()
    {
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        foreach (int day in new[] { 0, 13, 1, 7, 14 }) player = CompeteOn(day, player);
        Assert.Equal("2026-01-25T23:59:59Z#1 1", $"{player.Core["CMGroup"]} {player.Core["CMpts"]}");
    }

    /// <summary>Logs in on that day, claims a finished week's prize and joins the next, and wins an endless level.</summary>
    Player CompeteOn(int day, Player player)
    {
        Now = new DateTime(2026, 1, 5, 12, 0, 0, DateTimeKind.Utc).AddDays(day);
        player = new(Transport, player.Secret);
        if (player.Refusal("ClaimCompetitionRewards") == null) player.Run("JoinCompetition");
        player.WinEndless();
        return player;
    }

    [Fact]
    public void First_class_survives_an_earlier_pass_ending_while_the_clock_is_behind()
    {
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        Start(daysLater: 0);
        Start(daysLater: 17);
        player.Buy("vx_bundle_seasonpass_consumable");
        player.Run("ClaimPremiumSeasonPass");
        Start(daysLater: -4);
        Start(daysLater: 2);
        Start(daysLater: 4);
        Assert.True((bool)player.Run("ClaimPremiumSeasonPass")["SeasonPassUserData"]!["PremiumActivated"]!);

        void Start(int daysLater)
        {
            Now = Now.AddDays(daysLater);
            player = new(Transport, player.Secret);
            player.Run("UpdateEvents", new { tryEnd = "SeasonPass" });
        }
    }
}
