using Backend.Client;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.DailyGoals;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;
using Veyra.UI;
using static Veyra.Match3.Match3GameState;

namespace Veyra.Tests.Match3;

/// <summary>From the case file to the fee: what a level takes and pays, on the server.</summary>
public sealed class LevelRoadTests : LevelFlowTest
{
    const string Completion = "CompleteMatch3Level";

    static Player OnStreak => new() { Level = 14, Chapter = 1, Core = new { Streak = 1 } };

    [Fact]
    public void Winning_a_continued_level_with_a_booster_pays_the_fee_and_survives_a_restart()
    {
        Open(OnStreak with { Credits = 30, Items = new() { ["booster_bomb"] = 2 } }, () => SmallLevel(1, 6));
        User.Goals.Goals = [new() { Id = "match3_levels_3", Amt = 3 }, new() { Id = "earn_CN_250", Amt = 250 }];
        Service.Get<GoalService>().RefreshLocalGoalData();
        Log.Clear();
        var (starts, ends) = (Collect<NewLevelStartedEvent>(), Collect<LevelCompleteEvent>());
        ClickObject("Bomb");
        Snap("before");
        var revoke = Network.Hold("RevokeItems");
        ClickObject("Play");
        Assert.Equal((int)BoosterType.Bomb, starts.Single().AppliedBoosters);
        revoke.Release();
        StepUntil(() => !Panels.PanelIsActive(UIPanelIds.IntroBoosters), seconds: LongFrame);
        StepUntilRest();
        Assert.Equal((1, 5), (Boosters.GetTotalOwnedBooster(BoosterType.Bomb), Hearts));
        Assert.Equal(Boosters.GetBoosterSpawnCount(BoosterType.Rocket) + Boosters.GetBoosterSpawnCount(BoosterType.Bomb), CountBombs());
        Snap("play");

        FirstMove();
        Reach(UIPanelIds.EORLose);
        Assert.Equal((4, 0, "3"), (Hearts, User.CoreData.Streak, Read("Goals/Count")));
        Pass(1);
        Snap("lost");
        ClickObject("Continue");
        Reach("PlayLevel");
        Assert.Equal((5, 30), (Rules.TurnsRemaining, User.Currency.CoinTokens));
        StepUntilRest();
        SecondMove();
        Reach("Rewards");
        Pass(2);
        Snap("won");
        Assert.Empty(Faults);
        int fee = Level.RewardedCoins;
        Assert.InRange(fee, 51, 200);       // the level's own 50, and a bonus for the remaining moves
        Assert.Equal($"{fee}", Read("Fee/Coins"));
        Assert.Equal([(GameLost, 0, 0), (GameWon, 1, fee)], ends.Select(end => (end.CompleteState, end.ContinuesUsed, end.EORCoinsEarned)));
        ClickObject("Claim");
        StepUntil(() => !FSM_Match3.IsIn("Rewards"), seconds: LongFrame);

        RestartGame();
        Assert.Equal((15, 2, 5), (User.CoreData.Match3Level, User.CoreData.Streak, Hearts));
        Assert.Equal((1, 200 + fee, 18), (User.Currency.Stars, User.Currency.Coins, User.Currency.CoinTokens));
        Assert.Equal([2, 250 - fee], User.Goals.Goals.Take(2).Select(goal => goal.Amt));
    }

    [Theory]
    [InlineData(false, 0, 5, 1)]
    [InlineData(true, 0, 4, 0)]
    [InlineData(true, 4, 0, 0)]
    public void Leaving_a_level_costs_a_heart_and_the_streak_only_after_a_move(bool moves, int missingBefore, int hearts, int streak)
    {
        Open(OnStreak with { MissingLives = missingBefore }, () => SmallLevel(5, 9));
        var ends = Collect<LevelCompleteEvent>();
        Begin();
        if (moves) FirstMove();
        StepUntilRest();

        // Opening the question and playing on costs nothing, even with the last heart at stake. If it was closing the window that asked,
        // the player still ends up at home.
        if (moves) GameLoop.CloseWindow();
        else Press(Key.Escape);
        Reach(UIPanelIds.ExitMatch3);
        Assert.Equal(moves, Seek("Costs") is not null);
        Press(Key.Escape);
        Reach("PlayLevel");

        ClickObject("Leave");
        Reach(UIPanelIds.ExitMatch3);
        ClickObject("Give up");
        if (moves)
        {
            Assert.Equal("You lose your winning streak.", Read("Loss"));
            ClickObject("Give up");
        }
        ReachHome();
        Assert.Equal((InProgress, moves, streak), (ends.Single().CompleteState, ends[0].LevelStarted, ends[0].LossAversionStreak));
        Assert.Equal((null, false), (Level.BoardUI, Panels.PanelIsActive(UIPanelIds.Match3)));
        RestartGame();
        Assert.Equal((hearts, streak), (Hearts, User.CoreData.Streak));
    }

    [Fact]
    public void Closing_the_window_during_a_level_asks_for_confirmation()
    {
        Open(OnStreak, () => SmallLevel(5, 9));
        Begin();
        FirstMove();
        StepUntilRest();
        GameLoop.CloseWindow();
        Reach(UIPanelIds.ExitMatch3);
        Assert.Equal((false, true), (GameLoop.IsQuitting, Seek("Costs") is not null));
        ClickObject("Stay");
        Reach("PlayLevel");

        GameLoop.CloseWindow();
        Reach(UIPanelIds.ExitMatch3);
        ClickObject("Give up");
        ClickObject("Give up");         // the streak is lost too
        Assert.True(GameLoop.IsQuitting);
    }

    [Theory]
    [InlineData("PreGame", false)]
    [InlineData("PlayLevel", true)]
    [InlineData("Alert", false)]
    public void The_window_closes_on_the_second_request_or_at_once_if_nothing_is_lost_or_an_alert_is_open(string state, bool asks)
    {
        Open(OnStreak, () => SmallLevel(5, 9));
        if (state != "PreGame") Begin();
        if (state == "Alert") Panels.GetPopup(UIPopupIds.PopupError).ShowPopupOnTop();
        Step(1);
        GameLoop.CloseWindow();
        Assert.Equal(!asks, GameLoop.IsQuitting);
        Step(1);
        GameLoop.CloseWindow();
        Assert.True(GameLoop.IsQuitting);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(4, false)]
    public void Retrying_a_lost_level_is_possible_only_with_a_heart_left(int missingBefore, bool playsOn)
    {
        Open(OnStreak with { MissingLives = missingBefore }, () => SmallLevel(1, 9));
        Begin();
        StepUntilRest();
        FirstMove();
        Reach(UIPanelIds.EORLose);
        Panels.Hide(UIPanelIds.EORLose);
        Panels.Show((PanelID)"Retry");
        Rest();
        Snap("retry");
        ClickObject("Again");
        if (playsOn) Reach("PreGame");
        else ReachHome();
    }

    [Fact]
    public void The_pre_level_screen_is_ready_after_loading_and_Escape_gives_up_a_lost_level_after_a_warning()
    {
        ComeHome(OnStreak);
        var cover = Service.Get<ILoadingTransitionService>();
        Service.Get<Match3LevelService>().LoadLevel(SmallLevel(1, 9), false, 7);
        EventManager.Fire(this, new StartNextLevel());
        StepUntil(() => cover.IsCovering, seconds: 1 / 60f);
        StepUntil(() => !cover.IsCovering, seconds: 1 / 60f);
        Assert.Equal(("Level 14", "9"), (Read("Level name"), Read("Photo/Count")));
        ClickObject("Play");
        Assert.True(FSM_Match3.IsIn("PlayLevel"));

        StepUntil(() => !Panels.PanelIsActive(UIPanelIds.IntroBoosters), seconds: LongFrame);
        StepUntilRest();
        FirstMove();
        Reach(UIPanelIds.EORLose);
        Press(Key.Escape);
        Assert.Equal("You lose your winning streak.", Read("Loss"));
        Press(Key.Escape);
        Reach("PreGame");
        Assert.Equal((4, "Try again"), (Hearts, Read("Play")));
    }

    [Fact]
    public void Clicking_Try_again_repeatedly_buys_no_hearts()
    {
        Open(OnStreak with { MissingLives = 4, Credits = 60, Core = null }, () => SmallLevel(1, 9));
        Begin();
        FirstMove();
        Reach(UIPanelIds.EORLose);
        Press(Key.Escape);
        Reach("PreGame");
        var tryAgain = Panels.UICamera!.WorldToScreen(Find("Play").Transform.Position);
        for (int clicks = 0; clicks < 8; clicks++)
        {
            Mouse.Click(tryAgain);
            Pass(1.1f);
        }
        Snap("try-again");
        Assert.Equal(60, User.Currency.CoinTokens);
    }

    [Fact]
    public void Moves_are_ignored_while_leaving_a_level_and_no_continue_offer_follows_afterwards()
    {
        Open(OnStreak, () => SmallLevel(1, 9));
        Begin();
        var leaving = GameFSM.FSM.ChangeStateAsync("TasksMenu");        // behind the slow cover
        FirstMove();
        Assert.True(FSM_Match3.IsLeaving);
        Assert.Equal((1, 5), (Rules.TurnsRemaining, Hearts));
        Await(leaving);
        Await(GameFSM.FSM.ChangeStateAsync("HubWorld"));
        DismissGreetings();

        Open(SmallLevel(1, 9));
        Begin();
        Rules.SetRemainingTurns(0);
        Reach("OutOfMoves");
        Press(Key.Escape);
        Assert.False(FSM_Match3.IsLeaving);         // more moves haven't been offered yet
        FSM_Match3.GoHome().Forget();
        ReachHome();
        Pass(3);
        Assert.False(Panels.PanelIsActive(UIPanelIds.EORLose));
    }

    [Fact]
    public void Without_hearts_there_is_no_level_and_no_booster_is_used_up()
    {
        FTUESectionId[] lessons = [FTUESectionId.HeartLost];
        Open(OnStreak with { MissingLives = 4, Items = new() { ["booster_bomb"] = 1 }, LessonsLeft = lessons }, () => SmallLevel(1, 9));
        Begin();
        FirstMove();
        Reach(UIPanelIds.EORLose);
        ClickObject("Give up");
        ClickObject("Give up");
        StepUntil(() => Texts("That was a heart.\nIt comes back by itself, in a while.").Any(), seconds: LongFrame);
        Pass(0.5f);
        Snap("heart-lost");
        Press(Key.Enter);
        Reach("PreGame");
        Assert.Equal(("Try again", 1), (Read("Play"), Rules.TurnsRemaining));

        var starts = Collect<NewLevelStartedEvent>();
        ClickObject("Bomb");
        ClickObject("Steps");
        Pass(1);
        Snap("streak-bubble");
        ClickObject("Flame");
        Reach("FashionBoostInfo");
        Snap("streak");
        ClickObject("Play");
        Reach(UIPopupIds.PopupNotEnoughLives);
        Assert.Equal((0, 1), (starts.Count, Boosters.GetTotalOwnedBooster(BoosterType.Bomb)));
    }

    [Fact]
    public void Continues_get_more_expensive_and_an_unplayed_one_costs_nothing_and_is_lost_on_leaving()
    {
        ChangeSettings(settings => settings["match3Settings"]!["continueCosts"]![0]!["extraMoves"] = 1);
        Open(new Player { Level = 8, Credits = 30, MissingLives = 4 }, () => SmallLevel(1, 99));
        Begin();
        FirstMove();
        Reach(UIPanelIds.EORLose);
        Panels.GetPanel<PNL_EORLose>().UI_Continue();
        Panels.GetPanel<PNL_EORLose>().UI_Continue();      // a double click
        Reach("PlayLevel");
        Assert.Equal(1, Rules.TurnsRemaining);
        StepUntilRest();
        var charge = Network.Hold("ContinueLevel");
        SecondMove();
        Reach(UIPanelIds.EORLose);
        Assert.Equal((18, "18"), (Level.SpendableCredits, Read("Continue/Amount")));        // though the server hasn't answered
        charge.Release();
        StepUntil(() => User.Currency.CoinTokens == 18);

        ClickObject("Continue");
        Reach("PlayLevel");
        StepUntilRest();
        Assert.Equal((true, 1, 0), (Level.ContinueUsed, CountBombs(), Level.SpendableCredits));
        Await(FSM_Match3.GoHome());
        Assert.Equal((false, 18), (Level.ContinueUsed, Level.SpendableCredits));
    }

    [Fact]
    public void Exceeding_one_goal_does_not_complete_the_other_in_a_continued_level()
    {
        var level = SmallLevel(1, 1);
        level.Goals = [.. level.Goals, new CollectColourTiles_Goal { targetTiles = [new(TileColour.Red, 2)] }];
        Open(new Player { Level = 8, Credits = 30 }, () => level);
        Begin();
        FirstMove();        // three blue gems: two more than needed
        Reach(UIPanelIds.EORLose);
        ClickObject("Continue");
        Pass(2);
        Assert.Equal((true, "Match3.PlayLevel"), (Level.IsPlayingLevel, GameFSM.FSM.CurrentStatePath));
    }

    [Fact]
    public void Consecutive_losses_or_a_long_absence_turn_on_easy_mode_and_a_win_turns_it_off()
    {
        ChangeSettings(settings => settings["match3Settings"]!["concurrentLossesUntilEasyMode"] = 2);
        Open(new Player { Level = 8 }, () => SmallLevel(1, 4));
        var (starts, ends) = (Collect<NewLevelStartedEvent>(), Collect<LevelCompleteEvent>());
        for (int i = 0; i < 2; i++)
        {
            Begin();
            FirstMove();
            Reach(UIPanelIds.EORLose);
            ClickObject("Give up");
            Reach("PreGame");
        }
        Begin();
        Assert.Equal([false, false, true], starts.Select(start => start.EasyModeEnabled));
        Assert.Equal([false, true], ends.Select(end => end.EasyModeEnabled));
        Assert.All(starts, start => Assert.NotEqual(0u, start.LevelSeed));
        foreach (var goal in Rules.Goals) goal.InstantlyCompleteGoal();
        Reach("Rewards");
        Assert.False(Level.EasyModeEnabled);

        CloseGame();
        Now += TimeSpan.FromDays(3);
        StartGame();
        Assert.True(Level.EasyModeEnabled);
    }

    [Theory]
    [InlineData("Escape")]
    [InlineData("Skip")]
    public void Skipping_the_end_bonus_still_pays_it_in_full_and_ends_the_level_once(string way)
    {
        Open(OnStreak, () => SmallLevel(20, 3));
        var ends = Collect<LevelCompleteEvent>();
        var (goals, bombs) = (Service.Get<GoalService>(), Collect<RocketFiredEvent>());
        goals.ClearGoalEventListeners();
        User.Goals.Goals = [new() { Id = "bomb_3", Amt = int.MaxValue }];
        goals.RefreshLocalGoalData();
        int rocketsWanted = User.Goals.Goals[0].Amt;
        Begin();
        FirstMove();
        Reach("EndOfRound");
        Pass(1.6f);
        Snap("bonus-moves");
        Log.Clear();
        if (way == "Escape") Press(Key.Escape);
        else ClickObject("Skip");
        Await(Level.WaitMatch3ResultsSaved());
        Pass(1);
        Assert.Equal(way == "Skip", Panels.PanelIsActive(UIPanelIds.Rewards));
        Assert.Equal((GameWon, 14), (ends.Single().CompleteState, ends[0].LevelIndex));
        Assert.Equal((15, 5, 200 + ends[0].EORCoinsEarned), (User.CoreData.Match3Level, Hearts, User.Currency.Coins));
        Assert.Equal((true, rocketsWanted), (bombs.Count > 0, User.Goals.Goals[0].Amt));        // bombs from the bonus don't count
        Assert.Empty(Faults);
    }

    [Fact]
    public void A_win_is_sent_only_after_the_first_move_has_been_saved()
    {
        Open(OnStreak, () => SmallLevel(2, 3));
        Begin();
        Network.Fail("SetObjects", ApiErrorCode.InternalServerError, times: 2);
        FirstMove();
        Reach("Rewards");
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
        Assert.DoesNotContain(Completion, Network.Calls);
        Click("Try again");
        Await(Level.WaitMatch3ResultsSaved());
        RestartGame();
        Assert.Equal((15, 2, 5), (User.CoreData.Match3Level, User.CoreData.Streak, Hearts));
    }

    [Fact]
    public void Level_ten_gives_its_present_and_leads_on_to_the_next_level_if_no_task_is_affordable()
    {
        Open(new Player { Level = 10, Chapter = 1, TasksDone = 3 }, () => SmallLevel(5, 3));
        Begin();
        FirstMove();
        Reach(UIPanelIds.TaskCompletedRewards);
        Pass(3);
        Snap("present");
        Assert.Equal(["3", "30 min"], Scenes.FindAll<RewardCard_Booster>().Select(card => card.GetComponentInChildren<Label>()!.Text));
        Click("Take it all");
        StepUntil(() => Seek("Claim") is not null, seconds: LongFrame);
        Pass(1);
        ClickObject("Claim");
        Reach("PreGame");
        Assert.Equal(("Level 11", "level_11"), (Read("Level name"), Rules.Level.Name));
        Assert.Equal((3, true), (Boosters.GetTotalOwnedBooster(BoosterType.Stapler), User.CoreData.Lives.HasInfiniteLives));

        Await(FSM_Match3.GoHome());
        DismissGreetings();
        Open(SmallLevel(5, 9));
        Begin();
        FirstMove();
        StepUntil(() => Level.TurnsTaken == 1, seconds: LongFrame);
        Assert.False(Level.LifeConsumedForCurrentLevel);
    }

    [Fact]
    public void A_hard_level_pays_its_bonus_before_the_fee_and_the_coin_display_never_drops()
    {
        Open(new Player { Level = 23, Chapter = 2 }, () => SmallLevel(5, 3));
        Begin();
        Level.RewardedCasadePoints = 40;        // the event's first prize, which is 50 coins
        FirstMove();
        Reach("Rewards");
        var purse = Panels.GetPanel<PNL_Currency>().GetCurrencyContainer(Currency.CoinsCode).GetComponentInChildren<Label>(true)!;
        List<int> seen = [];
        string? beforeFee = null;
        StepUntil(() =>
        {
            if (purse.IsActiveAndEnabled) seen.Add(int.Parse(purse.Text));
            if (Seek("Claim") is not null)
            {
                Give(Currency.CoinTokensCode);      // an update from the server, which the purse receives too
                if (!Panels.PanelIsActive(UIPanelIds.TaskCompletedRewards)) beforeFee ??= purse.Text;
                ClickObject("Claim");
            }
            return !FSM_Match3.IsIn("Rewards");
        }, seconds: LongFrame);
        Assert.Equal(seen.Order(), seen);
        Assert.Equal((200, "300", 350 + Level.RewardedCoins), (seen[0], beforeFee, User.Currency.Coins));
        Assert.Equal(User.Currency.Coins, seen[^1]);
        Pass(2);
        Give(Currency.CoinsCode);       // the collected fee holds nothing back
        Assert.Equal($"{User.Currency.Coins}", purse.Text);
    }

    [Fact]
    public void The_piggy_bank_cannot_be_opened_after_claiming_the_level_fee()
    {
        Open(new Player { Level = 24, Chapter = 2 }, () => SmallLevel(5, 3));
        Begin();
        FirstMove();
        StepUntil(() => Seek("Claim") is not null, seconds: LongFrame);
        Pass(1);
        ClickObject("Claim");
        ClickObject("Pig");
        Assert.False(Panels.PanelIsActive(UIPanelIds.PiggyBank));
        Reach("PreGame");
    }

    [Fact]
    public void A_win_refused_by_the_server_is_reported_once_and_returns_the_player_home()
    {
        Open(OnStreak, () => SmallLevel(5, 3));
        Begin();
        User.CoreData.Match3Level = 15;
        FirstMove();
        Reach("Rewards");
        Pass(1);
        ClickObject("Claim");
        Reach(UIPopupIds.PopupError);
        Assert.StartsWith("This win couldn't be saved", Read("Body"));
        Press(Key.Escape);
        ReachHome();
        Assert.True(Level.WaitMatch3ResultsSaved().IsCompletedSuccessfully);
    }

    [Fact]
    public void A_level_that_fails_to_load_is_reported_and_returns_the_player_home()
    {
        ChangeSettings(settings => settings["maxMatch3Level"] = 999);
        ComeHome(new Player { Level = 999 });
        EventManager.Fire(this, new StartNextLevel());
        Reach(UIPopupIds.PopupError);
        Assert.True(GameFSM.FSM.IsInState("HubWorld"));
        Assert.Single(Texts("This level didn't open. You keep your hearts."));
    }
}
