using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.DailyGoals;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;
using Goal = Veyra.Server.Goal;

namespace Veyra.Tests.Shell;

public sealed class DailyGoalTests : PlayedGameTest
{
    static readonly Player inChapterTwo = new() { Chapter = 2, TasksDone = 0, Level = 14, Coins = 0 };

    static GoalService Goals => Service.Get<GoalService>();

    static void Happen<T>(T happened) where T : struct => EventManager.Fire(Goals, happened);

    /// <summary>Gives the player these goals only.</summary>
    static Goal[] Set(params string[] ids)
    {
        Goals.ClearGoalEventListeners();
        User.Goals.Goals = [.. ids.Select(id => new Goal { Id = id, Amt = int.MaxValue })];
        Goals.RefreshLocalGoalData();
        return [.. User.Goals.Goals];
    }

    void HappenToClear(string piece) =>
        Happen(new Match3ItemClearedEvent { ItemId = ContentCatalogue.Load<BaseFactory>($"settings/match3/{piece}").Archetype.Name });

    static void Finish(Goal goal) => goal.GoalGenerator!.SetGoalAmount(goal, 0);

    static string[] DailyIds => [.. User.Goals.DailyGoals.Select(goal => $"{goal.Id}:{goal.Amt}")];

    [Fact]
    public void Each_kind_of_goal_has_its_text_and_counts_only_matching_events()
    {
        StartGame(inChapterTwo);
        string top = Service.Get<CharacterCustomisationService>().GetCategoryStyleData("ClothingTop")[0].StyleId;
        (string Id, string Words, int Counted, Action Play)[] cases =
        [
            ("match3_col_2", "Collect 60 ", 5, () =>
            {
                Happen(new TileMatchEvent { TileColour = TileColour.Blue, TileCount = 4 });
                Happen(new TileMatchEvent { TileColour = TileColour.Red, TileCount = 3 });
                Happen(new TileDestroyedEvent { Colour = TileColour.Blue });
                Happen(new TileDestroyedEvent());
            }),
            ("match3_levels_3", "Win 3 levels", 1, () =>
            {
                Happen(new LevelCompleteEvent { CompleteState = Match3GameState.GameWon });
                Happen(new LevelCompleteEvent { CompleteState = Match3GameState.GameLost });
            }),
            ("match3item_0", "Break 15 boxes", 1, () =>
            {
                HappenToClear("boxes/Box2");
                Happen(new Match3ItemClearedEvent { ItemId = "TileArchetype_Jelly" });
            }),
            ("match3item_1", "", 1, () => HappenToClear("carpets/Hidden1x1")),
            ("match3item_4", "", 1, () => HappenToClear("locks/SingleLock")),
            ("bomb_3", "Set off: rocket × 3", 1, () =>
            {
                Happen(new RocketFiredEvent());
                Happen(new RocketFiredEvent { EventInvokedByHint = true });
                Happen(new LargeBombFiredEvent());
            }),
            ("match3Combine_4_2", "Combine: ", 1,
                () => Happen(new BombCombinedEvent { BombA = BombType.VerticalRow, BombB = BombType.Rainbow })),
            ("match3Combine_2_2", "Combine: ", 0,
                () => Happen(new BombCombinedEvent { BombA = BombType.VerticalRow, BombB = BombType.Rainbow })),
            ("match3_heel", "Use a tool", 1, () => Happen(new M3_Play_BoosterAppliedEvent { BoosterType = BoosterType.Stapler })),
            ("earn_CN_250", "Earn 250 coins", 70, () =>
            {
                Give("CN", 70);
                Give("ST", 3);
            }),
            ("spend_CN_150", "Spend 150 coins", 150, () => Happen(new CurrencySpentEvent { CurrencyCode = "CN", Amount = 400 })),
            ("buy_style_ClothingTop", "Buy something new: Tops", 0,
                () => Happen(new PurchasedCustomisationSkinEvent { styleCardId = top })),
            ("buy_style_ClothingTop", "Buy something new: Tops", 1,
                () => Happen(new PurchasedCustomisationSkinEvent { styleCardId = top, cost = 100 })),
            ("NarrativeTask_S", "Play a scene", 1,
                () => Happen(new TaskCompletedEvent { TaskId = "", NarrativeBranchID = "OdileNarrative" })),
            ("NarrativeTask_S", "Play a scene", 0, () =>
            {
                Happen(new TaskCompletedEvent { TaskId = "", NarrativeBranchID = "CustomisationNarrative" });
                Happen(new TaskCompletedEvent { TaskId = "", NarrativeBranchID = "MarenNarrative", BonusTask = true });
            }),
            ("Dialogue_Choices", "Give 2 answers", 1, () => Happen(new MultiChoiceSelectedEvent())),
            ("2_Task_2-4", "Finish chapter 2", 0, () => Happen(new ChapterCompleteEvent { chapterID = 1 })),
            ("2_Task_2-4", "Finish chapter 2", 1, () => Happen(new ChapterCompleteEvent { chapterID = 2 })),
        ];
        foreach (var (id, words, counted, play) in cases)
        {
            var goal = Set(id).Single();
            var generator = goal.GoalGenerator!;
            var text = new LocStruct(generator.GetGoalLocId(goal), generator.GetLocSubStrings(goal));
            Assert.StartsWith(words, LocManager.GetTextViaLocHashID(text));
            play();
            Assert.Equal((id, counted), (id, generator.Settings.CollectAmount - goal.Amt));
        }
    }

    [Fact]
    public void One_daily_goal_per_category_is_drawn_for_each_server_day()
    {
        StartGame(inChapterTwo);
        Assert.Equal(4, User.Goals.DailyGoals.Select(goal => goal.GoalGenerator!.Settings.Category).Distinct().Count());
        Assert.Equal(["2_Task_2-4", "CompleteDaily"], User.Goals.Goals.Except(User.Goals.DailyGoals).Select(goal => goal.Id));
        var done = User.Goals.DailyGoals.First();
        Finish(done);
        string[] today = DailyIds;
        GameLoop.SetFocus(false);       // saves
        Step(5);

        Now = FirstDay.Date.AddDays(1).AddMinutes(-1);
        RestartGame();
        Assert.Equal(today, DailyIds);
        Assert.Equal(1, Goals.GetClaimableGoalsCount());

        Now = Goals.DailyGoalResetTime;
        Goals.GenerateUserGoals();
        Assert.Equal((4, 4, 0), (DailyIds.Length, Goals.GetUncompletedDailyGoals(), Goals.GetClaimableGoalsCount()));
        Assert.Equal(6, User.Goals.Goals.Count);

        foreach (int days in (int[])[365, -365])        // a clock that was wrong for a while
        {
            Now = Now.AddDays(days);
            Goals.GenerateUserGoals();
            Assert.Equal(Now.Date, User.Goals.GoalDate);
        }
    }

    [Fact]
    public void Goal_progress_is_saved_even_if_the_game_is_closed_at_once()
    {
        StartGame(inChapterTwo);
        Set("Dialogue_Choices");
        Happen(new MultiChoiceSelectedEvent());
        Step(3);
        RestartGame();
        Assert.Equal(1, Goals.GetGoal("Dialogue_Choices")!.Amt);
    }

    [Fact]
    public void Finished_goals_survive_a_failed_claim_are_paid_once_and_fill_the_progress_bar()
    {
        StartGame(inChapterTwo);
        List<GoalsClaimedEvent> claims = [];
        EventManager.Listen<GoalsClaimedEvent>((_, claim) => claims.Add(claim));
        var goals = Set("match3_levels_3", "bomb_1", "CompleteDaily");
        Assert.Throws<InvalidOperationException>(() => Goals.SetPendingClaim(goals[0]));
        Finish(goals[0]);
        Assert.Equal(1, goals[2].Amt);
        Finish(goals[1]);
        Assert.Equal(3, Goals.GetClaimableGoalsCount());
        Array.ForEach(goals, Goals.SetPendingClaim);

        Network.IsDown = true;
        Assert.ThrowsAny<Exception>(() => Await(Goals.ClaimPendingGoals()));
        Assert.True(!Goals.ClaimingGoals && Goals.IsGoalPending(goals[0]));
        Network.IsDown = false;
        Await(Goals.ClaimPendingGoals());
        Await(Goals.ClaimPendingGoals());

        Assert.Equal(3, Assert.Single(claims).ClaimedGoals.Length);
        Assert.Equal((5, 150), (User.Goals.Points, User.Currency.Coins));
        Assert.Empty(User.Goals.Goals);
        Assert.Equal((true, false), (User.Goals.PrizeUnlocked(0), User.Goals.PrizeUnlocked(1)));
        // The game shows exactly the prize that the server drew.
        Assert.True(User.OwnsItem(ServerService.GetCatalogItemForce(User.Goals.GetGoalRewards()[0]).BundleItems[0].Id));
    }

    [Fact]
    public void Unknown_goals_are_dropped_and_excessive_amounts_are_lowered()
    {
        StartGame(inChapterTwo);
        Assert.Equal(["earn_CN_250:250"],
            Set("earn_CN_300", "earn_CN_250", "match3_col_x", "match3item_77").Select(goal => $"{goal.Id}:{goal.Amt}"));
    }

    [Fact]
    public void Story_goals_are_removed_at_the_end_of_the_story_unless_already_reached()
    {
        StartGame(inChapterTwo with { Chapter = 6, TasksDone = 0 });
        Set("NarrativeTask_S", "Dialogue_Choices")[0].Amt = 0;
        Goals.ClearInvalidGoals();
        Assert.Equal("NarrativeTask_S", Assert.Single(User.Goals.Goals).Id);
    }

    [Theory]
    [InlineData(0, "a0 b2 c0"), InlineData(1, "a0 b0 c1"), InlineData(6, "a0 b3 c3")]
    public void Goal_prizes_depend_on_how_often_the_progress_bar_was_filled(int completions, string expected)
    {
        static GoalSettings.PrizeCollection Step(char name, int count) =>
            new() { Prizes = [.. Enumerable.Range(0, count).Select(i => $" {name}{i} ")] };
        VeyraServerSettings.UpdateSettings(new() { GoalSettings = new() { Prizes = [Step('a', 3), Step('b', 4), Step('c', 5)] } });
        Assert.Equal(expected, string.Join(' ', new GoalData { Completions = completions }.GetGoalRewards()));
    }
}
