using Backend.Client;
using Backend.Server;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Progression;
using Veyra.Server;
using Veyra.TaskSystem;
using Veyra.UI;
using static Veyra.Server.Narrative;

namespace Veyra.Tests.Story;

public sealed class ChapterTests : TaskMenuTest
{
    [Fact]
    public void A_finished_chapter_pays_its_rewards_and_the_next_is_unlocked_with_stars()
    {
        Begin(new() { Level = 14, Chapter = 1, TasksDone = 3, Stars = 4, LessonsLeft = [FTUESectionId.UnlockChapter] });
        var progression = Service.Get<IProgressionSystemService>();
        OpenList();
        Assert.True(progression.IsLockedStyle("F-top-11"));
        Panels.GetPanel<PNL_TaskSelection>().Object.GetComponentInChildren<ChapterRewardsBubble>()!.UI_SetupChapterRewardsTooltip();
        Step(5, 0.1f);
        Snap("gift");
        PlayTask("1-4");
        UntilIn(Drawer);
        Until(() => Texts("Take it all").Any());
        Step(8, 0.1f);
        Snap("drawer");
        Click("Take it all");
        Step(5, 0.1f);
        Snap("drawer-flight");
        Until(() => Texts("Continue").Any());
        Step(8, 0.1f);
        Snap("drawer-clothes");
        var drawer = Panels.GetPanel(UIPanelIds.ChapterComplete);
        Assert.DoesNotContain(drawer.Transform.Find("Dim/Confetti")!.Object.GetComponentsInChildren<ParticleSystem>(), p => p.IsPlaying);
        Assert.Equal(3, Scenes.FindAll<RewardCard_Style>().Count(card => card.IsActiveAndEnabled));
        Click("Continue");
        UntilIn(List);
        Assert.Equal((200 + 60 + 200, 25), (User.Currency.Coins, User.Currency.CoinTokens));
        Assert.Equal("400", PNL_Currency.Instance.CoinsLabel.Text);     // home shows the last case's fee arriving
        Assert.True(User.OwnsItem("booster_rockets"));
        Assert.False(progression.IsLockedStyle("F-top-11"));

        Snap("gate-lesson");
        Assert.Empty(Cards);
        Click("Chapter 2 is sealed.");
        Until(() => !Service.Get<IFTUEService>().FTUEActive && !Panels.PanelsAnimating);
        Snap("gate");
        Click("Open");
        Click("Open");
        for (int i = 0; i < 6; i++)
        {
            Step(5, 0.05f);
            Snap($"burst-{i}");
        }
        Until(() => Cards.Any());
        Assert.Equal(0, User.Currency.Stars);
        Assert.Equal("0", PNL_Currency.Instance.StarsLabel.Text);

        Begin(null);
        OpenList();
        Assert.Equal(TaskNamed("2-1"), Assert.Single(Cards).Task);
        Assert.Equal(460, User.Currency.Coins);
        AssertNoErrors();
    }

    [Fact]
    public void A_chapter_gate_stays_shut_without_enough_stars_or_if_the_server_refuses()
    {
        Begin(new() { Level = 40, Chapter = 4, TasksDone = 0, Stars = 1, Core = new { ChUnlk = 3 } });
        OpenList();
        Click("Open");
        UntilOpen(UIPopupIds.PopupNotEnoughStars);
        Press(Key.Escape);
        Settle();
        Give("ST");
        OnServer(User.UserData.UserMasterId, call => call.Inventory.SetBalance("ST", 0));
        Step(10, 0.1f);
        Click("Open");
        UntilOpen(UIPopupIds.PopupDefault);
        Press(Key.Escape);
        Until(() => Panels.GetPanel<PNL_TaskSelection>().CurrentMenuState == PNL_TaskSelection.TasksMenuState.Idle);
        Assert.Single(Network.Calls, "UnlockChapter");
        Assert.Single(Texts("Chapter 4 is sealed."));
        Assert.Equal("0", PNL_Currency.Instance.StarsLabel.Text);
    }

    [Fact]
    public void A_chapter_gate_opens_even_if_the_task_list_is_reopened_before_the_server_answers()
    {
        Begin(new() { Level = 40, Chapter = 4, TasksDone = 0, Stars = 9, Core = new { ChUnlk = 3 } });
        OpenList();
        var slow = Network.Hold("UnlockChapter");
        Click("Open");
        Until(() => slow.IsWaiting);
        Press(Key.Escape);
        UntilIn(Home);
        DismissGreetings();
        OpenList();
        Assert.Single(Texts("Chapter 4 is sealed."));
        slow.Release();
        Until(() => Cards.Any());
        Assert.Empty(Texts("Chapter 4 is sealed."));
        AssertNoErrors();
    }

    [Fact]
    public void The_task_menu_first_gives_unclaimed_rewards_and_then_offers_Odiles_nights()
    {
        Begin(new() { Level = 70, Chapter = 5, TasksDone = 4, Story = story => story.SetStoryChapter(6) });
        Click("Story");
        Until(() => Texts("Take it all").Any());
        Step(8, 0.1f);
        Assert.Single(Texts("Season won!"));
        Snap("drawer-finale");
        Until(() => GameFSM.FSM.CurrentStatePath == List || TakeRewards());
        UntilIn(List);
        Assert.Equal(700, User.Currency.Coins);
        Click("Back to the day");
        UntilIn(List);
        Snap("season-over");
        Mouse.Click(Scenes.FindAll<Button>().Single(button => button.Name == "Settings" && button.IsActiveAndEnabled));
        UntilOpen(UIPanelIds.Settings);
        Press(Key.Escape);
        Settle();
        Click("Odile's nights");
        Until(() => Cards.Any());
        Assert.Equal(TaskNamed("n0-1"), Assert.Single(Cards).Task);
        AssertNoErrors();
    }

    [Fact]
    public void After_the_season_the_story_button_offers_Odiles_nights_until_all_are_read()
    {
        Begin(new()
        {
            Level = 66, Chapter = 5, TasksDone = 4,
            Story = story =>
            {
                story.SetStoryChapter(6);
                story.DefaultNarBranch.LastStoryChapter = 6;
                story.SetStoryChapter(2, NarrativeMode.OdileNarrative);
            },
        });
        Snap("home-after-season");
        Assert.Equal(["Don't Look at the Hat", "1"], WordsOnStoryButton);
        Assert.True(PlayGlows);
        OpenList();
        ClickCard("n2-1");
        UntilOpen(UIPopupIds.PopupNotEnoughStars);

        Begin(null);
        Give("ST");
        Step(2);
        Assert.False(PlayGlows);
        OpenList();
        PlayTask("n2-1");
        UntilIn(List);

        Begin(null);
        Assert.Equal(["The Benevolent Fund"], WordsOnStoryButton);
        OpenList();
        for (int task = 2; task <= 4; task++)
        {
            PlayTask($"n2-{task}");
            UntilIn(List);
        }
        Snap("all-read");
        Press(Key.Escape);
        UntilIn(Home);
        Assert.Equal(["Coming soon"], WordsOnStoryButton);
        AssertNoErrors();
    }

    [Fact]
    public void Coming_soon_is_shown_when_every_story_has_been_read()
    {
        Begin(new()
        {
            Level = 70, Chapter = 5, TasksDone = 4,
            Story = story => { story.SetStoryChapter(6); story.SetStoryChapter(3, NarrativeMode.OdileNarrative); },
        });
        Click("Story");
        UntilOpen(UIPopupIds.PopupComingSoon);
        Snap("coming-soon");
        Assert.Single(Texts("The next case is still being written."));
    }

    [Theory]
    [InlineData("CompleteTask")]
    [InlineData("ClaimProgressionRewards")]
    public void A_refused_reward_payment_is_reported_and_paid_later(string payment)
    {
        Begin(new() { Level = 14, Chapter = 1, TasksDone = 3, Stars = 3 });
        OpenList();
        Network.Fail(payment, ApiErrorCode.InvalidRequest);
        PlayTask("1-4");
        Until(() => Texts("This payment didn't go through. Nothing is lost.").Any() && !Panels.PanelsAnimating);
        Snap($"refused {payment}");
        Press(Key.Escape);
        Until(() => GameFSM.FSM.CurrentStatePath == List || TakeRewards());
        if (payment == "ClaimProgressionRewards")       // there was nothing else to pay here, so it waits for the next visit
        {
            Assert.Equal(200 + 60, User.Currency.Coins);
            Await(User.SaveNarrativeDataAsync("Whatever comes next"));
            Begin(null);
            Click("Story");
            Until(() => GameFSM.FSM.CurrentStatePath == List || TakeRewards());
        }
        Assert.Equal((200 + 60 + 200, 20), (User.Currency.Coins, User.Currency.Reputation));
    }

    [Theory]
    [InlineData("chapter_stargate_enabled", false, 0)]
    [InlineData("first_task_free_after_nar_gate", true, 1)]
    public void Chapters_and_tasks_that_a_remote_setting_makes_free_cost_no_stars(string remoteSwitch, bool value, int starsLeft)
    {
        Store(new() { Level = 14, Chapter = 2, TasksDone = 0, Stars = 2, Core = new { ChUnlk = 1 } });
        OpenServer();
        var server = ServerConnection.Embedded;
        server.Content = server.Content.With(ServerContent.RemoteConfigFile, values => values[remoteSwitch] = value);
        StartGame();
        SeatReader();
        OpenList();
        if (Narrative.StarGateFeatureEnabled) Click("Open");
        Until(() => Cards.Any());
        Step(10, 0.1f);
        PlayTask("2-1");
        UntilIn(Home);
        Assert.Equal((starsLeft, true), (User.Currency.Stars, Tasks.HasCompletedTask("Task_2-1")));
        AssertNoErrors();
    }

    [Fact]
    public void Playing_the_whole_season_costs_the_displayed_stars_and_pays_every_promised_reward()
    {
        const int Stars = 100;
        Begin(new() { Level = 70, Stars = Stars });
        var progression = Service.Get<ProgressionSystemService>();
        var start = progression.CurrentProgressPoint;
        int shownPrices = 0;
        while (!Tasks.HasReachedEndOfNarrative)
        {
            if (GameFSM.FSM.CurrentStatePath == Home) OpenList();
            if (Texts("Open").Any())
            {
                shownPrices += VeyraServerSettings.Settings.NarrativeSettings.Chapters[User.CurrentMainStoryChapter].UnlockCost;
                Click("Open");
                Until(() => Cards.Any());
                Step(10, 0.1f);
            }
            var card = Cards.MinBy(card => card.Transform.SiblingIndex)!;
            shownPrices += card.CostForEntry;
            PlayTask(card.Task!.uniqueTaskId);
            Until(() => GameFSM.FSM.CurrentStatePath is Home or List && !IsCovered || TakeRewards());
            Step(10, 0.1f);
            if (GameFSM.FSM.CurrentStatePath == Home) DismissGreetings();
        }
        var promised = progression.ProgressionSystem.GetRewardsForProgressRange(start, progression.CurrentProgressPoint);
        AssertNoErrors();

        Begin(null);
        AssertNoErrors();
        Assert.Equal(Stars - shownPrices, User.Currency.Stars);
        Assert.Equal(promised.Where(reward => reward.Id == RewardsContainer.ReputationCode).Sum(reward => reward.Amount),
            User.Currency.Reputation);
        Assert.True(User.Currency.Coins >= 200 + promised.Coins());
        Assert.All(promised.Where(reward => reward.Id.StartsWith("booster")),
            booster => Assert.True(User.OwnsItem(booster.Id), booster.Id));
    }
}
