using Backend.Client;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Services;
using Veyra.UI;

namespace Veyra.Tests.Home;

/// <summary>The popups that greet the player at home.</summary>
public sealed class GreetingTests : HomeTest
{
    static void ComeHomeAgain() => FSM_HubWorld.FSM.ChangeState("MainMenu");

    /// <summary>Closes the popups that greet the player one by one, and returns their ids.</summary>
    static List<PanelID> ReadGreetings()
    {
        List<PanelID> read = [];
        StepUntil(() =>
        {
            if (ModalPanel.Top?.GetComponent<UIPanel>() is { IsAnimating: false } popup)
            {
                read.Add(popup.PanelId);
                popup.UI_ClosePopup_Cancel();
            }
            return FSM_HubWorld.CompletelyInMainMenu && ModalPanel.Top is null;
        }, seconds: 0.1f);
        return read;
    }

    [Fact]
    public void News_presents_and_the_season_pass_greet_the_player_in_turn_and_the_news_only_once()
    {
        ChangeSettings(settings => settings["newUpdateSettings"] =
            JObject.FromObject(new { updateDescLocId = "Compensation_Body", updateVersion = CurrentBundleVersion.Version }));
        Preferences.SetText("_NewUpdateShown", "0.0.1");
        Store(Settled with { Level = 45 });
        Now += TimeSpan.FromDays(2);
        StartGame();
        PanelID[] inTurn = [UIPopupIds.NewUpdate, UIPopupIds.Prewarmer, UIPanelIds.DailyRewards, UIPopupIds.SeasonPassIntroPopup];
        Assert.Equal(inTurn, ReadGreetings());

        ComeHomeAgain();
        Reach(UIPopupIds.Prewarmer);
        Network.LoseAnswer("ClaimPreWarmer");
        ClickObject("Buttons/Claim");
        ClickObject("Buttons/Claim");
        Reach(UIPanelIds.DailyRewards);
        Assert.Equal((35, "35"), (User.Currency.CoinTokens, PNL_Currency.Instance.CoinTokensLabel.Text));
    }

    [Fact]
    public void A_delayed_greeting_does_not_follow_the_player_to_another_screen()
    {
        ComeHome(Settled);
        User.CoreData.Match3Level = 16;
        var entered = Collect<HubWorld.EnteredHubworld>();
        Now += TimeSpan.FromHours(1);
        OnServer(User.UserData.UserMasterId, call => call.Core.Match3Level = 16);
        var slow = Network.HoldAnswer("UpdateEvents");
        ComeHomeAgain();
        StepUntil(() => Network.Calls.Contains("UpdateEvents"), seconds: LongFrame);
        Open("Menu/Wardrobe", UIPanelIds.Style);
        slow.Release();
        Pass(2);
        Assert.True(Service.Get<ProgressionEventService>().CascadeEventChestData.IsEventActive);
        Assert.False(Panels.PanelIsActive(UIPopupIds.CascadeEvent));
        Assert.Empty(entered);
    }

    [Fact]
    public void A_compensation_refused_by_the_server_can_be_claimed_again()
    {
        ComeHome(Settled with { IsDeveloper = true });
        User.CoreData.SaveVersion = 2;
        Await(User.SaveCoreDataAsync("an old save"));
        Await(User.RunGenericUpdateServerScript("Entity-MigrateDataV2"));
        ComeHomeAgain();
        Reach(UIPopupIds.UpdateCompensation);
        Assert.Equal("Wednesday 4 March 2026", Read("Date"));

        Network.Fail("MigrateDataV2Claimed", ApiErrorCode.InvalidRequest);
        ClickObject("Buttons/Claim");
        Pass(4);
        Assert.Equal(1, Find("PNL_Popup_UpdateCompensation/Stage").GetComponent<CanvasGroup>()!.Alpha);
        ClickObject("Buttons/Claim");
        WaitFor(() => !Panels.PanelIsActive(UIPopupIds.UpdateCompensation));
        Assert.Equal((null, "40"), (User.Notifications.MigrationData, PNL_Currency.Instance.CoinTokensLabel.Text));
    }

    [Fact]
    public void The_daily_present_survives_a_failed_claim_and_is_doubled_only_by_a_fully_watched_ad()
    {
        StartGame(Settled with { AwaitsDailyReward = true });
        WaitFor("Take double");
        Network.Fail("ClaimDailyReward", ApiErrorCode.InvalidRequest);
        ClickObject("PNL_DailyRewards/Take");
        WaitFor("Today's present didn't come through. It will keep: try again in a moment.");
        Escape();
        ClickObject("Buttons/Double");
        Reach(UIPopupIds.HouseNotice);
        Escape();
        Assert.Equal(200, User.Currency.Coins);

        ClickObject("Buttons/Double");
        StepUntil(() => User.Currency.Coins == 400, seconds: LongFrame);
        Pass(0.3f);
        Assert.Null(Seek("Buttons/Double") ?? Seek("Buttons/Take"));        // it closes by itself
        WaitFor(() => !Panels.PanelIsActive(UIPanelIds.DailyRewards));
        Assert.Equal(400, User.Currency.Coins);
    }

    [Fact]
    public void Coming_home_ends_expired_events_and_starts_their_next_run()
    {
        ComeHome(Settled with { Level = 24 });
        var events = Service.Get<ProgressionEventService>();
        Now += TimeSpan.FromDays(14.5);
        User.SecondaryData.DailyReward.LastRewardClaimedUTC = Now;
        Assert.True(events.CascadeEventChestData.IsEventOver && events.SeasonPassChestData.IsEventOver);
        ComeHomeAgain();
        DismissGreetings();
        Assert.False(events.CascadeEventChestData.IsEventOver || events.SeasonPassChestData.IsEventOver);
        Assert.NotNull(Seek("Events/Pass"));
        Assert.Empty(Faults);
    }

    [Theory]
    [InlineData(1.9, false), InlineData(2.1, true)]
    public void An_event_opens_by_itself_again_when_two_days_have_passed(double days, bool opens)
    {
        ComeHome(Settled with { Level = 24 });
        Now += TimeSpan.FromDays(days);
        User.SecondaryData.DailyReward.LastRewardClaimedUTC = Now;
        ComeHomeAgain();
        Assert.Equal(opens, ReadGreetings().Contains(UIPopupIds.SeasonPassEvent));
    }

    [Fact]
    public void Signing_in_rebuilds_the_home_screen_behind_a_loading_screen()
    {
        ComeHome(Settled);
        var rooms = Service.Get<EnvironmentService>();
        var before = rooms.CurrentEnvironmentScene!;
        Open("Settings", UIPanelIds.Settings);
        Panels.GetPanel<PNL_Settings>().OnAccountLogin();
        Assert.True(Service.Get<ILoadingTransitionService>().IsCovering);
        AssertAtHome();
        Assert.True(before == null && rooms.CurrentEnvironmentScene!.Character != null);
        Open("Menu/Store", UIPanelIds.Store);
        Assert.Empty(Faults);
    }

    [Fact]
    public void A_failed_rebuild_of_the_home_screen_is_logged_and_leaves_it_usable()
    {
        ComeHome(Settled);
        var rooms = Service.Get<EnvironmentService>();
        var (before, ownRoom) = (rooms.CurrentEnvironmentId, User.CoreData.CurrentRoom);
        Open("Settings", UIPanelIds.Settings);
        User.CoreData.CurrentRoom = 999;
        Panels.GetPanel<PNL_Settings>().OnAccountLogin();
        FSM_HubWorld.FSM.CurrentState!.Exited += () => User.CoreData.CurrentRoom = ownRoom;
        AssertAtHome();
        Assert.Contains("999", Assert.Single(Faults));
        Assert.Equal(before, rooms.CurrentEnvironmentId);
        Assert.True(rooms.HubWorldEnvironmentLoaded() && rooms.CurrentEnvironmentScene!.Character != null);
        Open("Menu/Store", UIPanelIds.Store);
    }

    [Theory]
    [InlineData("Star3", true), InlineData("Star4", false)]
    public void Only_a_rating_below_four_stars_offers_to_send_feedback(string star, bool isAsked)
    {
        ComeHome(Settled);
        Assert.False(AppReviewService.PromptReviewReadyToBeSeen);       // it appears only where there is a review page
        Panels.GetPanel(UIPopupIds.ReviewPrewarmer).ShowPopup();
        Reach(UIPopupIds.ReviewPrewarmer);
        ClickObject(star);
        ClickObject("Buttons/Rate");
        Pass(1);
        Assert.Equal((false, isAsked), (Panels.PanelIsActive(UIPopupIds.ReviewPrewarmer), Panels.PanelIsActive(UIPopupIds.PopupYesNo)));
    }
}
