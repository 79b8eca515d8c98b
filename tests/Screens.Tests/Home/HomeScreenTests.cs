using Backend.Client;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Services;
using Veyra.Sound;
using Veyra.Store;
using Veyra.UI;

namespace Veyra.Tests.Home;

public sealed class HomeScreenTests : HomeTest
{
    [Fact]
    public void Every_home_button_opens_its_screen_and_one_Escape_returns_home()
    {
        ComeHome(Settled with { Level = 52, MissingLives = 2, Core = new { PiggyBank = 40 } });
        Assert.Equal(3, Find("Offers").GetComponentsInChildren<UI_OfferButton>().Count());
        (string Button, PanelID Screen)[] ways =
        [
            ("Menu/Goals", UIPopupIds.PopupGoals), ("Menu/Mailbox", UIPanelIds.Mailbox), ("Menu/Store", UIPanelIds.Store),
            ("Menu/Decorate", UIPanelIds.HubWorldEnvironmentDecorations), ("Menu/Wardrobe", UIPanelIds.Style),
            ("Pig", UIPanelIds.PiggyBank), ("Events/Pass", UIPopupIds.SeasonPassEvent), ("Events/Exhibits", UIPopupIds.CascadeEvent),
            ("Offers/Offer", UIPopupIds.PopupLTOBundles), ("Offers/Starter", UIPopupIds.PopupStarterPack),
            ("Settings", UIPanelIds.Settings), ("Row/Hearts", UIPopupIds.PopupNotEnoughLives),
            ("Thought/Bubble/Label", UIPopupIds.PopupNotEnoughStars),
            ("PlayButton/Play", UIPanelIds.PreGame),
        ];
        foreach (var (button, screen) in ways)
        {
            Open(button, screen);
            Escape();
            AssertAtHome();
            Assert.False(Panels.PanelIsActive(screen), $"{screen} stays open.");
        }
        Escape();
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));
        Assert.Empty(Faults);
    }

    [Fact]
    public void The_coin_display_shows_a_plus_only_where_it_opens_the_store()
    {
        ComeHome(Settled with { TasksDone = 0, Stars = 1 });
        AssertLeadsToStore(true);
        (string Button, PanelID Screen, bool Sells)[] screens =
        [
            ("Menu/Goals", UIPopupIds.PopupGoals, false), ("Menu/Mailbox", UIPanelIds.Mailbox, false),
            ("Story", UIPanelIds.TaskSelection, false), ("Menu/Wardrobe", UIPanelIds.Style, true),
        ];
        foreach (var (button, screen, sells) in screens)
        {
            Open(button, screen);
            AssertLeadsToStore(sells);
            Escape();
            AssertAtHome();
        }
        AssertLeadsToStore(true);

        static void AssertLeadsToStore(bool expected)
        {
            Assert.Equal(expected, Seek("Row/Coins/Plus") is not null);
            ClickObject("Row/Coins");
            Pass(1);
            Assert.Equal(expected, Panels.PanelIsActive(UIPanelIds.Store));
            if (expected) Escape();
        }
    }

    [Fact]
    public void The_chapter_progress_bar_zooms_in_and_fills_evenly_before_the_rewards_are_shown()
    {
        ComeHome(Settled with { TasksDone = 2 });
        var chapter = Scenes.Find<HubNarrativeProgressBar>()!;
        var bar = chapter.GetComponentInChildren<ProgressBar>()!;
        var (place, blade) = (bar.Object.Rect!.AnchoredPosition, bar.Transform.Find("Room/Fill")!.Object.Rect!);
        chapter.ShowRewardsAnim().Forget();
        Step(15, 0.05f);
        Assert.Equal((1.5f / 4, 0, 2), (blade.AnchorMax.X, bar.Transform.Position.X, bar.Transform.LocalScale.X));
        Snap("chapter-bar");
        Reach(UIPanelIds.TaskCompletedRewards);
        Assert.Equal((place, 1), (bar.Object.Rect.AnchoredPosition, bar.Transform.LocalScale.X));
    }

    [Fact]
    public void A_heart_refill_is_charged_once_however_often_it_is_clicked_and_is_saved()
    {
        ComeHome(Settled with { MissingLives = 5, Credits = 50 });
        Open("PlayButton/Play", UIPopupIds.PopupNotEnoughLives);
        var refills = Collect<LivesRefilledEvent>();
        var slow = Network.HoldAnswer("RechargeLives");
        ClickObject("Refill");
        WaitFor("5 hearts for 20 credits?");
        ClickObject("Yes");
        Pass(0.6f);
        for (int i = 0; i < 3; i++)
        {
            ClickObject("Refill");
            Pass(0.6f);
        }
        Press(Key.Escape);
        Pass(0.6f);
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupNotEnoughLives));
        slow.Release();
        Reach(UIPanelIds.PreGame);
        Assert.Equal((1, 1), (Network.Calls.Count(call => call == "RechargeLives"), refills.Count));
        Assert.True(Level.EasyModeEnabled);
        RestartGame();
        Assert.Equal((5, 30), (Hearts, User.Currency.CoinTokens));
    }

    [Fact]
    public void A_refused_heart_refill_is_reported_to_the_player()
    {
        ComeHome(Settled with { MissingLives = 5, Credits = 50 });
        Open("PlayButton/Play", UIPopupIds.PopupNotEnoughLives);
        OnServer(User.UserData.UserMasterId, call => call.Inventory.SetBalance("GM", 0));
        ClickObject("Refill");
        WaitFor("5 hearts for 20 credits?");
        ClickObject("Yes");
        WaitFor("This can't be bought right now. Nothing was bought, and nothing was charged.");
        Escape();
        Assert.Equal((0, true), (Hearts, Panels.PanelIsActive(UIPopupIds.PopupNotEnoughLives)));
    }

    [Fact]
    public void Closing_the_hearts_popup_after_decorating_leaves_the_player_at_home()
    {
        ComeHome(Settled with { MissingLives = 2 });
        Open("Menu/Decorate", UIPanelIds.HubWorldEnvironmentDecorations);
        Escape();
        AssertAtHome();
        Open("Row/Hearts", UIPopupIds.PopupNotEnoughLives);
        Escape();
        Pass(1);
        AssertAtHome();
    }

    [Fact]
    public void A_thought_bubble_clicked_just_before_Play_opens_no_popup_in_the_level()
    {
        ComeHome(Settled);
        ClickObject("Thought/Bubble/Label");
        ClickObject("PlayButton/Play");
        Reach(UIPanelIds.PreGame);
        Pass(1);
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupNotEnoughStars));
    }

    [Fact]
    public void Each_day_of_a_week_brings_a_present_a_new_goal_list_mail_and_full_hearts()
    {
        Store(Settled with { AwaitsDailyReward = true });
        HashSet<DateTime> lists = [];
        HashSet<string> largerPresents = [];
        for (int day = 1; day <= 7; day++)
        {
            StartGame();
            Assert.Equal(5, Hearts);
            WaitFor(() =>
            {
                if (Panels.PanelIsActive(UIPopupIds.PopupPurchaseSuccessful) && !Panels.PanelsAnimating)
                {
                    largerPresents.Add(Read("Cards"));
                    Press(Key.Escape);
                }
                return Seek("PNL_DailyRewards/Take") != null;
            });
            ClickObject("PNL_DailyRewards/Take");
            WaitFor(() => !Panels.PanelIsActive(UIPanelIds.DailyRewards));
            DismissGreetings();

            Open("Menu/Goals", UIPopupIds.PopupGoals);
            Assert.True(lists.Add(User.Goals.GoalDate));
            Escape();
            Open("Menu/Mailbox", UIPanelIds.Mailbox);
            WaitFor("Sent you a heart");
            User.CoreData.Lives.ConsumeLife();
            Await(User.SaveCoreDataAsync("a lost level"));
            CloseGame();
            Now = Now.AddDays(1);
        }
        StartGame();
        Assert.Equal(["5"], largerPresents);
        Assert.Equal((200 + 500, 20 + 8 + 5), (User.Currency.Coins, User.Currency.CoinTokens));
        Assert.Empty(Faults);
    }

    [Fact]
    public void Starting_once_with_the_clock_a_year_ahead_does_not_block_presents_for_a_year()
    {
        var rightTime = Now = new DateTime(2100, 3, 3, 12, 0, 0, DateTimeKind.Utc);     // no clock can show less than the game's build date
        Store(Settled with { AwaitsDailyReward = true });
        Now = Now.AddYears(1);
        StartGame();
        Await(Service.Get<DailyRewardsService>().ClaimDailyReward(false));
        Await(Service.Get<StoreDailyRewardService>().ClaimDailyReward());
        Assert.Equal(rightTime.AddYears(1).Date, User.Goals.GoalDate);
        CloseGame();

        Now = rightTime;
        StartGame();
        Assert.Equal(rightTime.Date, User.Goals.GoalDate);
        Assert.InRange(Service.Get<StoreDailyRewardService>().DailyRewardRechargeTime, Now, Now.AddDays(1));
        Assert.InRange(Service.Get<DailyRewardsService>().DaysSinceLastClaim, 0, 1);
    }

    [Fact]
    public void A_claimed_goal_is_paid_even_if_Escape_closes_the_list()
    {
        ComeHome(Settled);
        var goal = User.Goals.Goals.First(goal => goal.GoalGenerator is { Settings.RewardCash: > 0 } kind && !kind.GoalIsClaimable(goal));
        var pays = goal.GoalGenerator!.Settings;
        goal.GoalGenerator.SetGoalAmount(goal, 0);
        WaitFor("Ticked off today's list");
        Open("Menu/Goals", UIPopupIds.PopupGoals);
        var ticks = Collect<EORCashTickEvent>();
        ClickObject("Rows/Take");
        WaitFor(() => Seek("Rows/Take") is null);
        Assert.Equal(10 + pays.RewardGoalPoints, ticks.Count);      // thirty coins leave in fives, and the last five one by one
        Escape();
        AssertAtHome();
        RestartGame();
        Assert.Equal((200 + pays.RewardCash, pays.RewardGoalPoints), (User.Currency.Coins, User.Goals.Points));
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void A_goal_claimed_after_midnight_is_paid_but_one_the_server_skips_does_not_look_paid(bool isSkipped)
    {
        ComeHome(Settled);
        var goal = User.Goals.DailyGoals.First(goal => goal.GoalGenerator!.Settings.RewardCash > 0);
        var pays = goal.GoalGenerator!.Settings;
        goal.GoalGenerator.SetGoalAmount(goal, 0);
        Open("Menu/Goals", UIPopupIds.PopupGoals);
        if (isSkipped) OnServer(User.UserData.UserMasterId, call => call.Claims.Set($"daily goal:{pays.Category}", new(1, Now.Date)));
        Now = Now.Date.AddDays(1).AddMinutes(30);
        ClickObject("Rows/Take");
        HashSet<string> shown = [];
        WaitFor(() =>
        {
            shown.Add(PNL_Currency.Instance.CoinsLabel.Text);
            return Seek("Rows/Take") is null;
        });
        int coins = isSkipped ? 200 : 200 + pays.RewardCash;
        Assert.Equal((isSkipped, coins, Now.Date), (shown.Count == 1, User.Currency.Coins, User.Goals.GoalDate.Date));
        Assert.Equal($"{coins}", PNL_Currency.Instance.CoinsLabel.Text);
    }

    [Fact]
    public void Closing_the_goal_list_first_opens_the_last_chest_and_restarts_the_progress_bar()
    {
        StartGame(Settled with { IsDeveloper = true });
        DismissGreetings();
        User.Goals.Points = VeyraServerSettings.Settings.GoalSettings.MaxGoalPoints - 1;
        Await(User.SaveCoreDataAsync("nearly there"));
        var goal = User.Goals.Goals.First(goal => goal.GoalGenerator!.Settings.RewardGoalPoints == 1);
        goal.GoalGenerator!.SetGoalAmount(goal, 0);
        Open("Menu/Goals", UIPopupIds.PopupGoals);
        ClickObject("Rows/Take");
        WaitFor(() => Find("Chest3").GetComponent<UI_GoalRewardIcon>()!.ReadyToClaim);
        Pass(0.5f);
        Snap("chest");
        Escape();
        Reach(UIPopupIds.PopupPurchaseSuccessful);
        DismissGreetings();
        Assert.Equal(0, User.Goals.Points);
        Assert.Empty(Faults);
    }

    [Fact]
    public void Settings_apply_at_once_and_are_saved_and_a_promo_code_pays_once()
    {
        ComeHome(Settled);
        Open("Settings", UIPanelIds.Settings);
        Assert.Null(Seek("Debug"));
        Redeem("ticket7");
        Reach(UIPopupIds.PopupPurchaseSuccessful);
        DismissGreetings();
        Open("Settings", UIPanelIds.Settings);
        Redeem("TICKET7");
        WaitFor("Code already used");
        Escape();
        ClickObject("Before/Close");
        Pass(0.5f);

        ClickObject("MusicSwitch");
        ClickObject("Languages");
        Pass(0.3f);
        Click("Deutsch");
        WaitFor("Einstellungen");
        RestartGame();
        var sound = Service.Get<IAudioService>();
        Assert.Equal((LocLanguages.German, 0f, true, 400),
            (LocManager.CurrentLanguage, sound.MusicVolume, sound.SFXVolume > 0, User.Currency.Coins));

        static void Redeem(string code)
        {
            Open("Links/Code", UIPopupIds.RedeemPromoCode);
            Type("Code/Line", code);
            Press(Key.Enter);
        }
    }

    [Fact]
    public void A_wrong_promo_code_is_reported_at_once_even_above_another_popup()
    {
        ComeHome(Settled);
        Panels.GetPanel(UIPopupIds.PopupNotEnoughStars).ShowPopup();
        Panels.Show(UIPanelIds.Settings);
        Rest();
        Open("Links/Code", UIPopupIds.RedeemPromoCode);
        Type("Code/Line", "nonsense");
        Press(Key.Enter);
        WaitFor("We don't know this code. A typo, perhaps?");
        Escape();
        Assert.Equal(UIPopupIds.RedeemPromoCode, ModalPanel.Top!.GetComponent<UIPanel>()!.PanelId);
    }

    [Theory]
    [InlineData("Row/Hearts"), InlineData("Thought/Bubble/Label")]
    public void The_settings_and_hearts_buttons_do_nothing_while_a_popup_is_open(string opener)
    {
        ComeHome(Settled);
        ClickObject(opener);
        WaitFor(() => ModalPanel.Top != null);
        var open = ModalPanel.Top;
        foreach (string button in (string[])["Settings", "Row/Hearts"])
        {
            ClickObject(button);
            Pass(0.5f);
            Assert.Same(open, ModalPanel.Top);
        }
        Escape();
        Pass(0.5f);
        Assert.Null(ModalPanel.Top);
    }

    [Fact]
    public void Deleting_an_account_needs_the_typed_word_and_starts_a_new_game_next_time()
    {
        ComeHome(Settled);
        string id = User.UserData.UserMasterId;
        Open("Settings", UIPanelIds.Settings);
        Open("Links/Delete", UIPopupIds.PopupDeletePlayerAccount);
        ClickObject("Buttons/Delete");
        Assert.DoesNotContain("DeleteCurrentPlayerAccount", Network.Calls);
        Type("Word/Line", "Delete ");
        Network.Fail("DeleteCurrentPlayerAccount", ApiErrorCode.InvalidRequest);
        Open("Buttons/Delete", UIPopupIds.PopupError);
        Escape();
        ClickObject("Buttons/Delete");
        WaitFor("Account deleted");
        Escape();
        StepUntil(() => GameLoop.IsQuitting);
        RestartGame();
        Assert.True(User.IsNewUser && User.UserData.UserMasterId != id);
    }

    [Fact]
    public void A_room_photo_is_saved_at_the_path_shown_to_the_player()
    {
        ComeHome(Settled);
        Open("Menu/Decorate", UIPanelIds.HubWorldEnvironmentDecorations);
        Open("Photo", UIPanelIds.PhotoMode);
        ClickObject("Shutter");
        Pass(0.5f);
        ClickObject("Save");
        WaitFor("Photo saved");
        string path = Read("Body").Split('\n')[1];
        Assert.True(new FileInfo(path).Length > 100_000);
        Escape();
        Escape();
        Assert.True(Panels.PanelIsActive(UIPanelIds.HubWorldEnvironmentDecorations));
        Escape();
        AssertAtHome();
    }

    [Fact]
    public void The_home_screen_allocates_nothing_between_the_ticks_of_its_clocks()
    {
        ComeHome(Settled with { Level = 30, MissingLives = 1 });
        Pass(5);
        var bytes = new long[120];
        for (int frame = 0; frame < bytes.Length; frame++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            Step(1, 1 / 60f);
            bytes[frame] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Assert.True(bytes.Count(count => count > 0) <= 12, string.Join(' ', bytes));
    }

    [Fact]
    public void During_a_competition_the_play_button_loads_the_players_rank_by_itself()
    {
        ComeHome(new Player { Level = Player.PastLastLevel });
        CloseGame();
        BeginToStartGame();
        var place = Network.Hold("GetCompetitionLeaderboard");
        StepUntil(() => GameFrameworkBootstrapper.FrameworkInitialised, seconds: LongFrame);
        DismissGreetings();
        Snap("place-unknown");
        Assert.Null(Seek("Emblem/Place"));
        place.Release();
        WaitFor(() => Seek("Emblem/Place") != null);
        Snap("place-known");
        Assert.Equal("1", Read("Emblem/Place"));
    }
}
