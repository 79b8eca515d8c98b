using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Match3;
using Veyra.UI;
using static Veyra.Match3.Match3Level.Match3LevelDifficulty;

namespace Veyra.Tests.Match3;

/// <summary>The screens of a level while live events run, and the week's competition.</summary>
public sealed class LevelEventTests : LevelFlowTest
{
    static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    static EndlessModeService Endless => Service.Get<EndlessModeService>();

    static Player InEvents => new() { Level = 25, Chapter = 3, Core = new { Streak = 2 } };

    /// <summary>Dismisses the other popups that greet the player first.</summary>
    static void DismissUntil(PanelID popup)
    {
        StepUntil(() =>
        {
            if (ModalPanel.Top is not null && !Panels.PanelIsActive(popup)) Press(Key.Escape);
            return Panels.PanelIsActive(popup);
        }, seconds: 0.1f);
        Rest();
    }

    [Fact]
    public void Event_gems_are_multiplied_in_super_hard_levels_and_their_prize_and_a_doubled_fee_are_paid()
    {
        Open(InEvents with { Core = null }, () => SmallLevel(5, 6, superHard));
        Assert.Equal(("×5", "0 / 40", "5 points"), (Read("Multiplier"), Read("Exhibits/Bar"), Read("Points")));
        ClickObject("Multiplier");
        Pass(1);
        Snap("event-bonus");
        Begin();
        FirstMove();
        StepUntilRest();
        Assert.Equal("15", Read("Event gems/Total"));
        Level.RewardedCasadePoints += 15;
        SecondMove();
        Reach("Rewards");
        Pass(5);
        Snap("won-events");
        Assert.Equal(("+45", "5 / 60", "50"), (Read("Gain"), Read("Exhibits/Bar"), Read("Earnings/Amount")));
        int coins = 200 + 50 + Level.RewardedCoins;
        Assert.Equal((45, 0), (Events.CurrentCascadeCurrency, Events.CascadeEventChestData.UnclaimedRewardCount));
        Assert.Equal(coins, User.Currency.Coins);

        ClickObject("Double");
        Reach(UIPopupIds.HouseNotice);
        Press(Key.Escape);      // too early for a doubled fee
        Pass(2);
        Assert.Equal((coins, true, true), (User.Currency.Coins, Seek("Claim") is not null, Seek("Double") is not null));
        Snap("not-doubled");
        ClickObject("Double");
        StepUntil(() =>
        {
            if (ModalPanel.Top is { } top && top.GetComponent<PNL_Reward>() is null && Seek("Claim") is null) Press(Key.Escape);
            return User.Currency.Coins > coins;
        }, seconds: 0.1f);
        Assert.Equal(coins + Level.RewardedCoins, User.Currency.Coins);
        ReachHome();        // the pass has reached its first stop
    }

    [Fact]
    public void A_level_finished_after_the_event_ends_still_pays_the_displayed_prize()
    {
        Open(InEvents with { Core = null }, () => SmallLevel(5, 6, superHard));
        Begin();
        Now += TimeSpan.FromDays(5);
        FirstMove();
        StepUntilRest();
        Level.RewardedCasadePoints += 15;
        SecondMove();
        Reach("Rewards");
        Pass(5);
        Assert.Equal("50", Read("Earnings/Amount"));
        Assert.Equal(200 + 50 + Level.RewardedCoins, User.Currency.Coins);
    }

    [Fact]
    public void An_event_prize_claimed_on_the_win_screen_joins_the_coin_total_before_the_fee()
    {
        Now = FirstDay.AddDays(2);
        ComeHome(InEvents with { IsDeveloper = true });
        User.CoreData.ProgressionEventLevelPoints++;
        Await(User.SaveCoreDataAsync("an earlier win"));
        Open(SmallLevel(5, 3));
        Begin();
        FirstMove();
        Reach("Rewards");
        Pass(5);
        ClickObject("Lost property");
        Reach(UIPopupIds.ProgressionEvent);
        ClickObject("Claim");
        Reach(UIPopupIds.PopupPurchaseSuccessful);
        Assert.Equal(("250", 250 + Level.RewardedCoins), (PNL_Currency.Instance.CoinsLabel.Text, User.Currency.Coins));
    }

    [Fact]
    public void Giving_up_warns_about_the_streak_then_the_gems_and_buying_first_class_continues_for_free()
    {
        Open(InEvents, () => SmallLevel(1, 6, hard));
        Begin();
        Rules.SetRemainingTurns(0);
        (Level.PreviousStreak, Level.RewardedCasadePoints) = (2, 42);
        Reach(UIPanelIds.EORLose);
        ClickObject("Give up");
        Assert.Equal("2 / 3", Read("Streak/Count"));
        Snap("warn-streak");
        Pass(2);
        Assert.Equal("0 / 3", Read("Streak/Count"));
        ClickObject("Give up");
        Assert.Matches("^You lose 42 .*, and this prize", Read("Loss"));
        Snap("warn-gems");

        ClickObject("Pass");
        Reach(UIPopupIds.SeasonPassIntroPurchase);
        Events.SeasonPassChestData.PremiumActivated = true;
        Press(Key.Escape);
        Reach("PlayLevel");
        Assert.Equal((5, 20), (Rules.TurnsRemaining, Level.SpendableCredits));
    }

    [Fact]
    public void An_endless_win_earns_a_medal_and_the_competition_prize_is_paid_at_the_weeks_end()
    {
        ComeHome(new Player { Level = Player.PastLastLevel, Chapter = 5 });
        Panels.GetPanel(UIPopupIds.CompetitionEvent).ShowPopup();
        Reach(UIPopupIds.CompetitionEvent);
        Pass(1);
        Snap("competition");
        Assert.Equal(("You", "0"), (Read("Own/Name"), Read("Own/Score")));
        Assert.Null(Seek("Debug"));
        ClickObject("Play");
        Reach("PreGame");
        Snap("before-endless");
        Assert.Equal("Endless 1", Read("Level name"));
        Begin();

        // A retry reloads the level, as the first try has released its pieces.
        var firstTry = Rules.Level;
        Rules.SetRemainingTurns(0);
        Reach(UIPanelIds.EORLose);
        ClickObject("Give up");
        Reach("PreGame");
        Assert.Equal((firstTry.Name, false), (Rules.Level.Name, firstTry == Rules.Level));
        Begin();
        foreach (var goal in Rules.Goals) goal.InstantlyCompleteGoal();
        Reach("EndOfRound");
        Level.SkipEOR();
        Reach("Rewards");
        Pass(2);
        Snap("won-endless");
        ClickObject("Claim");
        StepUntil(() => Seek("Next") is not null, seconds: LongFrame);
        Snap("won-honours");
        Assert.Equal(("1", "1", "Endless 2"), (Read("Own/Score"), Read("Own/Medal"), Read("Next")));
        Assert.Equal((Player.PastLastLevel, 2, 0), (User.CoreData.Match3Level, User.CoreData.EndlessMatch3Level, User.Currency.Stars));
        ClickObject("Next");
        Reach("PreGame");
        Assert.Equal("Endless 2", Read("Level name"));

        CloseGame();
        Now += TimeSpan.FromDays(5);
        StartGame();
        DismissUntil(UIPopupIds.CompetitionEventEnded);
        Snap("competition-over");
        Press(Key.Escape);
        Reach(UIPopupIds.CompetitionEvent);
        Pass(1);
        Snap("competition-prize");
        Assert.Equal(("6", "1", "5"), (Read("Own/Rank"), Read("Own/Score"), Read("Own/Amount")));
        Pass(2);
        Assert.Equal((25, false), (User.Currency.CoinTokens, Endless.IsInCompetition));
        ClickObject("Continue");
        DismissUntil(UIPopupIds.CompetitionEventIntro);
        Snap("competition-intro");
    }

    [Fact]
    public void The_weekly_winner_is_congratulated_before_a_level_and_joins_the_next_competition()
    {
        Now = FirstDay.AddDays(4).AddHours(11);     // too late for the neighbours to win a medal
        ComeHome(new Player { Level = Player.PastLastLevel, Chapter = 5 });
        Open(null);
        Now += TimeSpan.FromHours(2);
        Pass(0.5f);
        ClickObject("Medal");
        Reach(UIPopupIds.CompetitionEventEnded);
        Press(Key.Escape);
        Reach(UIPopupIds.CompetitionEvent);
        Reach(UIPopupIds.CompetitionEventEnded);
        Pass(1);
        Snap("competition-won");
        Assert.Equal(40, User.Currency.CoinTokens);
        Assert.NotNull(Seek("First"));
        Press(Key.Escape);
        DismissUntil(UIPopupIds.CompetitionEventIntro);
    }

    [Theory]
    [InlineData(0, "Next first")]
    [InlineData(9, "Home first")]
    public void After_an_endless_win_Home_is_highlighted_if_a_scene_is_affordable_and_Next_otherwise(int stars, string way)
    {
        ComeHome(new Player { Level = Player.PastLastLevel, Chapter = 3, Stars = stars });
        Open(null);
        Begin();
        foreach (var goal in Rules.Goals) goal.InstantlyCompleteGoal();
        Reach("EndOfRound");
        Level.SkipEOR();
        Reach("Rewards");
        Pass(2);
        ClickObject("Claim");
        StepUntil(() => Seek("Next") is not null, seconds: LongFrame);
        Assert.Equal([way], new[] { "Home first", "Next first" }.Where(name => Seek(name) is not null));
    }

    [Fact]
    public void Claiming_the_weekly_prize_after_a_loss_joins_the_next_competition_before_a_retry()
    {
        ComeHome(new Player { Level = Player.PastLastLevel, Chapter = 5 });
        Open(null);
        Begin();
        Rules.SetRemainingTurns(0);
        Reach(UIPanelIds.EORLose);
        Now += TimeSpan.FromDays(5);
        Panels.GetPanel<PNL_EORLose>().UI_ShowEndlessLeaderboard();
        Reach(UIPopupIds.CompetitionEventEnded);
        Press(Key.Escape);
        Reach(UIPopupIds.CompetitionEvent);
        Pass(3);
        Press(Key.Escape);
        Pass(1);
        ClickObject("Give up");
        StepUntil(() => FSM_Match3.IsIn("PreGame") || GameFSM.FSM.IsInState("HubWorld"), seconds: LongFrame);
        Assert.Equal("HubWorld", GameFSM.FSM.CurrentState?.Name);
        DismissUntil(UIPopupIds.CompetitionEventIntro);
        Assert.Equal((true, false), (Endless.IsInCompetition, Endless.IsEventOver));
    }

    [Fact]
    public void A_player_missing_from_the_leaderboard_has_no_rank_and_tags_in_names_are_shown_as_text()
    {
        ComeHome(new Player { Level = Player.PastLastLevel, Chapter = 5 });
        var entries = Await(Endless.RefreshLeaderboard())!.leaderboardEntries;
        entries[Endless.PlayerRank] = new("<size=300>[0]{0}", 9, "somebody");
        Panels.GetPanel(UIPopupIds.CompetitionEvent).ShowPopup();
        Reach(UIPopupIds.CompetitionEvent);
        Assert.Equal(("–", "", null), (Read("Own/Rank"), Read("Own/Amount"), Seek("Own/Medal")));
        Assert.False(Assert.Single(Texts("<size=300>[0]{0}")).HasTags);
    }
}
