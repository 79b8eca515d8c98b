using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;
using Veyra.Server;
using static Veyra.LiveEvents.ProgressionEventService;

namespace Veyra.Tests.Selling;

public sealed class LiveEventTests : StoreTest
{
    static readonly DateTime monday = new(2026, 3, 2, 12, 0, 0, DateTimeKind.Utc);

    static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    static EndlessModeService Endless => Service.Get<EndlessModeService>();

    /// <summary>Starts the game for a player who is far enough for every event, and dismisses what greets them.</summary>
    static void Start(int level = 24)
    {
        Now = monday;
        ComeHome(new Player { Level = level, Chapter = 2 });
        Await(Events.UpdateEvent());
    }

    /// <summary>Opens each event as the home screen does, which ends those that are over and starts those that can start.</summary>
    static void LookAtEvents()
    {
        foreach (string kind in Events.ProgressionChestDatas.Keys.ToList())
        {
            if (Events.ProgressionChestDatas[kind] is not { IsEventActive: true } chest || !chest.IsEventOver && !chest.ShouldEventEnd)
                continue;
            if (kind != SeasonPass) Await(chest.ClaimRewards(kind, false));
            var look = Events.TryOpenEventPopup(kind, "EventAutoOpen", "Hub");
            DismissGreetings();
            Await(look);
        }
        Await(Events.UpdateEvent());
    }

    [Fact]
    public void Every_kind_of_event_starts_pays_and_ends_by_itself_throughout_a_month()
    {
        Start();
        List<string> told = [], paid = [];
        EventManager.Listen<ProgressionEventStarted>((_, one) => told.Add($"{Now:dd} +{one.eventID}"));
        EventManager.Listen<ProgressionEventEnded>((_, one) => told.Add($"{Now:dd} -{one.eventID}"));
        EventManager.Listen<ProgressionEventClaimedRewards>((_, one) => paid.Add($"{one.eventID} {one.claimedRewardID}"));
        EventManager.Listen<ShowProgressionEventRewards>((_, shown) => paid.Add($"left {string.Join(' ', shown.bundleCodes)}"));

        // One win a day, and nothing is claimed before its event is over.
        for (int day = 0; day < 31; day++)
        {
            Now = monday.AddDays(day).AddMinutes(day);
            LookAtEvents();
            Win(gems: 25);
        }

        string[] Week(int friday) =>
            [$"{friday:00} -Exhibits", $"{friday:00} +LostProperty", $"{friday + 3:00} -LostProperty", $"{friday + 3:00} +Exhibits"];
        Assert.Equal(new[] { 6, 13, 20, 27 }.SelectMany(Week).Order(), told.Where(line => !line.Contains("CourtTerm")).Order());
        Assert.Equal(["16 -CourtTerm", "16 +CourtTerm", "30 -CourtTerm", "30 +CourtTerm"], told.Where(line => line.Contains("CourtTerm")));
        Assert.Equal([4, 4, 4], new[] { "Exhibits 0", "Exhibits 1", "LostProperty 0" }.Select(tier => paid.Count(one => one == tier)));
        Assert.Equal(2, paid.Count(one => one.StartsWith("left vx_gift_coins_100 vx_gift_homing", StringComparison.Ordinal)));
        Assert.Equal(4, User.Inventory!.Items.Single(item => item.ItemId == "booster_rockets").Count);
        AssertNoErrors();
    }

    [Fact]
    public void The_premium_track_pays_tiers_already_passed_and_repeats_its_grand_prize()
    {
        Start();
        OnServer(User.UserData.UserMasterId, call => call.Core["SPPts"] = 64);
        Await(Service.Get<ServerService>().ReFetchAllUserData());
        var pass = Events.SeasonPassChestData;
        Assert.Equal((10, 10, 2), (pass.UnclaimedRewardCount, pass.PotentialPremiumRewards, pass.UnlockedGrandPrizeTierCount));
        Await(pass.ClaimRewards(SeasonPass, false));
        Assert.False(Events.SeasonPassChestData.ShouldEventEnd);

        var purchase = Events.PurchasePremiumPass("Test");
        Rest();
        Snap("purchase-pass");
        Choose("Take it");
        Assert.True(Await(purchase));
        Assert.Equal((8, 12), (UserLives.MaxRechargeableLives, Events.SeasonPassChestData.UnclaimedRewardCount));
        Assert.False(Await(Events.PurchasePremiumPass("Test")));

        // A second press, and an answer that gets lost.
        int claims = 0, before = Credits;
        EventManager.Listen<ProgressionEventClaimedRewards>(() => claims++);
        Network.LoseAnswer("ClaimEventRewards");
        pass = Events.SeasonPassChestData;
        Await(Task.WhenAll(pass.ClaimRewards(SeasonPass, false), pass.ClaimRewards(SeasonPass, false)));
        Assert.Equal((12, before + 60, 0), (claims, Credits, Events.SeasonPassChestData.UnclaimedRewardCount));

        // What it gave to the attic remains.
        Now += TimeSpan.FromDays(15);
        Await(Events.UpdateEvent(tryEnd: SeasonPass));
        Assert.False(Events.SeasonPassChestData.PremiumActivated);
        RestartGame();
        Assert.Equal(3, Customisation.GetEventEnvironmentItems(HubWorldEnvironments.Home, 0).Count);
    }

    [Fact]
    public void Each_tier_of_the_Exhibits_event_counts_its_own_gem_colour()
    {
        Start();
        static (int, TileColour) Wanted() => Events.CascadeEventChestData is var chest
            ? (chest.CurrentEventTierNumber, chest.GetCascadeEventTileType(chest.CurrentEventTierNumber))
            : default;
        Win(gems: 39);
        Assert.Equal((0, TileColour.Blue), Wanted());
        Win(gems: 1);
        Assert.Equal((1, TileColour.Yellow), Wanted());

        // Finished early, it waits for its next week.
        Win(gems: 510);
        Await(Events.CascadeEventChestData.ClaimRewards(Cascade, false));
        LookAtEvents();
        Assert.False(Events.CascadeEventChestData.IsEventActive);
    }

    [Fact]
    public void The_weekly_competition_ranks_the_player_by_wins_and_pays_for_the_final_rank()
    {
        Start(level: Player.PastLastLevel);
        Await(Endless.InitializeCompetitionMode());
        Assert.Equal((false, monday.Date.AddDays(7).AddSeconds(-1)), (Endless.IsEventOver, Endless.CompetitionEndTime));

        Now += TimeSpan.FromDays(1);
        Await(Endless.RefreshLeaderboard());
        Assert.Equal(5, Endless.PlayerRank);
        for (int i = 0; i < 27; i++) Win();
        Await(Endless.RefreshLeaderboard(force: true));
        Assert.Equal((27, 0), (Endless.CompetitionScore, Endless.PlayerRank));

        // The keenest neighbour overtakes the player before the week is over.
        Now += TimeSpan.FromDays(6);
        Assert.True(Endless.IsEventOver);
        ProgressionEventClaimedRewards prize = default;
        EventManager.Listen<ProgressionEventClaimedRewards>((_, claimed) => prize = claimed);
        int before = Credits;
        Await(Endless.ClaimCompetitionRewards());
        Assert.Equal((1, "vx_gift_credits_10", before + 10), (prize.claimedRewardID, prize.claimedRewardItemID, Credits));
        Assert.False(Endless.IsInCompetition);
    }

    [Fact]
    public void Endless_mode_cycles_through_all_allowed_levels_with_every_fifth_one_easy()
    {
        StartGame(new Player());
        var settings = VeyraServerSettings.Settings;
        int[] usual = [.. Enumerable.Range(21, settings.MaxMatch3Level - 20).Except(settings.EndlessModeSettings.IgnoredLevels!)];
        var levels = Enumerable.Range(1, 200).ToLookup(number => number % 5 == 0, Endless.GetEndlessLevelID);
        Assert.Equal(usual, levels[false].Take(usual.Length).Order());
        Assert.NotEqual(usual, levels[false].Take(usual.Length));
        Assert.Equal(settings.EndlessModeSettings.EasyLevels, levels[true].Distinct().Order());

        // Every level can be generated, even the hardest, and a number always gives the same one.
        for (int number = 51; number <= 110; number++) Assert.True(Await(Endless.LoadEndlessLevel(number)).TurnCount > 0);
        Assert.Equal(Await(Endless.LoadEndlessLevel(12)).LayoutHash, Await(Endless.LoadEndlessLevel(12)).LayoutHash);
        AssertNoErrors();
    }
}
