namespace Backend.Tests.Functions;

public sealed class ClockTests : ServerTest
{
    [Fact]
    public void After_a_start_with_the_clock_a_year_ahead_no_wait_is_longer_than_ever()
    {
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        var rightTime = Now;
        Now = Now.AddYears(1);
        player = new(Transport, player.Secret);
        Assert.Equal("gift of ines, request of joon", Mail());
        player.Run("RequestGift", new { friendId = "samira" });
        TakePresents();
        Assert.Contains("Exhibits", JoinEvents());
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

        string JoinEvents()
        {
            player.Run("JoinCompetition");
            player.Run("UpdateEvents", new { tryEnd = "CascadeEvent" });
            return $"{player.Run("UpdateEvents")["CascadeEventUserData"]!["ProgressionEventID"]}";
        }
    }

    [Fact]
    public void A_clock_that_is_behind_for_once_costs_nothing()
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

    [Fact]
    public void What_ended_only_by_a_clock_that_was_ahead_goes_on()
    {
        var player = PlayerAt(LastLevel + 1, chapter: 2);
        player.Run("RedeemPromoCode", new { promoCode = "HEARSAY" });
        player.Buy("vx_bundle_seasonpass_consumable");
        player.Run("UpdateEvents");
        player.Run("ClaimPremiumSeasonPass");
        player.Run("JoinCompetition");
        player.WinEndless();
        SetCore(player, new { SPPts = 7 });
        player.Run("ClaimEventRewards", new { eventArchetype = "SeasonPass" });
        var (before, letters) = (Describe(), MailTests.Letters(player).Split(", "));
        Assert.StartsWith("12:30, True 0 7 2026-01-19T12:00:00Z, 2026-01-11T23:59:59Z#1 1", before);

        var rightTime = Now;
        Now = Now.AddYears(1);
        player = new(Transport, player.Secret);
        player.Run("UpdateEvents", new { tryEnd = "SeasonPass" });
        player.Run("ClaimCompetitionRewards");
        player.Run("JoinCompetition");
        Assert.StartsWith(", False -1 0", Describe());
        Assert.Empty(letters.Intersect(MailTests.Letters(player).Split(", ")));

        Now = rightTime;
        player = new(Transport, player.Secret);
        Assert.Equal(before, Describe());
        Assert.Empty(letters.Except(MailTests.Letters(player).Split(", ")));

        string Describe()
        {
            var (pass, core) = (player.LoadData("SeasonPassChests"), player.Core);
            return $"{player.Item(Hearts)?.Expiration:HH:mm}, {pass["PremiumActivated"]} {pass["ProgressionEventCurrentClaim"]} "
                + $"{core["SPPts"]} {pass["ProgressionEventEndTime"]}, {core["CMGroup"]} {core["CMpts"]}";
        }
    }
}
