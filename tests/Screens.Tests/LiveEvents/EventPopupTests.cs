using Backend.Client;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Tutorial;
using Veyra.UI;
using static Veyra.LiveEvents.ProgressionEventService;

namespace Veyra.Tests;

public class EventPopupTests : RoomTest
{
    static readonly Player regular = new() { Chapter = 2, Level = 25, IsDeveloper = true };

    static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    static void Open(string kind, Action earn)
    {
        earn();
        Await(User.SaveCoreDataAsync("Points for a test"));
        Events.TryOpenEventPopup(kind, "Test", "Hub").Forget();
        Rest();
        Rest();
    }

    static void TakePrizes()
    {
        Choose("Take it");
        StepUntil(() =>
        {
            if (Panels.GetPanel(UIPopupIds.PopupPurchaseSuccessful).IsPanelClosed) return true;
            Press(Key.Escape);
            return false;
        }, seconds: 0.2f);
    }

    [Fact]
    public void The_Lost_Property_event_pays_reached_prizes_and_hangs_its_lanterns_in_the_attic()
    {
        Now = FirstDay.AddDays(2);
        ComeHome(regular);
        Open(ProgressionEventService.Progression, () => User.CoreData.ProgressionEventLevelPoints = 5);
        Snap("lost-property");
        Assert.Single(Texts("5 / 7"));      // at home, as in a level
        int coins = User.Currency.Coins;
        TakePrizes();

        Assert.True(User.Currency.Coins > coins);
        Snap("lost-property-taken");
        Await(Environments.ShowHomeEnvironmentAsync(showLoading: false));
        Assert.Equal("ENV_APT01_V01_EventItem1", Shown(Home01EnvironmentItemTypes.EventItem1));
        Assert.Empty(Texts("Take it"));
    }

    [Fact]
    public void A_prize_that_the_server_refuses_is_not_shown_as_won()
    {
        Now = FirstDay.AddDays(2);
        ComeHome(regular);
        Open(ProgressionEventService.Progression, () => User.CoreData.ProgressionEventLevelPoints = 5);
        Network.Fail("ClaimEventRewards", ApiErrorCode.InvalidRequest);
        Choose("Take it");
        Assert.True(Panels.GetPanel(UIPopupIds.PopupPurchaseSuccessful).IsPanelClosed);
        Assert.Single(Texts("This payment didn't go through. Nothing is lost."));
        Press(Key.Escape);
        Rest();
        Choose("Take it");
        Assert.False(Panels.GetPanel(UIPopupIds.PopupPurchaseSuccessful).IsPanelClosed);
    }

    [Fact]
    public void Prizes_already_owned_are_not_marked_as_new_in_the_next_event()
    {
        Now = FirstDay.AddDays(2);
        ComeHome(regular);
        Assert.Equal((4, 2), OpenLostProperty(wins: 7));
        DismissGreetings();
        Open(ProgressionEventService.Progression, () => { });
        Assert.Equal(4, CountKeepsakes());
        Now += TimeSpan.FromDays(7);
        Assert.Equal((2, 1), OpenLostProperty(wins: 11));

        // A pass pays out automatically when it ends.
        Assert.Equal(1, EndPass());
        Assert.Equal(0, EndPass());

        static (int Keepsakes, int News) OpenLostProperty(int wins)
        {
            DismissGreetings();
            Await(Events.UpdateEvent(tryEnd: ProgressionEventService.Progression));
            Open(ProgressionEventService.Progression, () => User.CoreData.ProgressionEventLevelPoints = wins);
            Snap($"lost-property-{wins}");
            int keepsakes = CountKeepsakes();
            Choose("Take it");
            return (keepsakes, CountNews());
        }

        static int EndPass()
        {
            DismissGreetings();
            User.CoreData.SeasonPassPoints = 50;
            Await(User.SaveCoreDataAsync("Points for a test"));
            Now += TimeSpan.FromDays(15);
            Events.TryOpenEventPopup(SeasonPass, "Test", "Hub").Forget();
            Rest();
            Press(Key.Escape);
            Rest();
            return CountNews();
        }

        static int CountKeepsakes() => Scenes.FindAll<EventPrize>().Count(prize => prize.Object.ActiveInHierarchy && prize.HasKeepsake);

        // Counts the envelope's pages.
        static int CountNews()
        {
            int news = 0;
            while (!Panels.GetPanel(UIPopupIds.PopupPurchaseSuccessful).IsPanelClosed)
            {
                news += Texts("New").Count();
                Press(Key.Escape);
                Rest();
            }
            return news;
        }
    }

    [Fact]
    public void The_Exhibits_event_shows_its_progress_and_starts_a_level()
    {
        ComeHome(regular);
        Open(Cascade, () => User.CoreData.ProgressionEventGemPoints = 146);
        Snap("exhibits");
        TakePrizes();
        Snap("exhibits-taken");
        Assert.Single(Texts("146 / 200"));

        int starts = 0;
        EventManager.Listen<StartNextLevel>(() => starts++);
        Choose("Play");
        Assert.Equal(1, starts);
        Assert.False(Panels.PanelIsActive(UIPopupIds.CascadeEvent));
    }

    [Fact]
    public void The_season_pass_is_explained_and_first_class_unlocks_its_upper_row()
    {
        ComeHome(regular with { LessonsLeft = [FTUESectionId.SeasonPass_2, FTUESectionId.SeasonPass_3, FTUESectionId.SeasonPass_4] });
        Open(SeasonPass, () => User.CoreData.SeasonPassPoints = 23);
        Snap("pass-lesson");
        for (int i = 0; i < 3; i++)
        {
            ClickOn(Panels.GetPanel(UIPopupIds.SeasonPassEvent));
            Rest();
        }
        Assert.True(Service.Get<FTUEService>().HasCompletedFTUE(FTUESectionId.SeasonPass_4));
        Snap("pass");
        TakePrizes();

        Choose("First class: $4.99");
        Snap("pass-offer");
        Choose("$4.99");
        Choose("Take it");
        Snap("pass-bought");
        Choose("Continue");
        Snap("pass-premium");
        int credits = User.Currency.CoinTokens;
        TakePrizes();

        Assert.Equal(credits + 20, User.Currency.CoinTokens);
        Assert.Equal(0, Events.SeasonPassChestData.UnclaimedRewardCount);
    }

    [Fact]
    public void After_the_last_tier_home_and_the_season_pass_show_the_same_next_stop()
    {
        ComeHome(regular);
        User.CoreData.SeasonPassPoints = 56;
        Scenes.FindAll<HubEvents>().Single().Refresh();
        Step(1);
        Assert.Single(Texts("1 / 5"));
        Open(SeasonPass, () => { });
        Assert.Single(Texts("Points: 56. Next stop in 4."));
    }

    [Fact]
    public void Season_pass_reminders_lead_to_the_pass_and_unclaimed_prizes_are_paid_at_its_end()
    {
        ComeHome(regular);
        User.CoreData.SeasonPassPoints = 12;
        Await(User.SaveCoreDataAsync("Points for a test"));
        Panels.GetPanel(UIPopupIds.SeasonPassPurchaseReminder).ShowPopup();
        Rest();
        Assert.Single(Texts("Prizes that wait for you in first class: 2. The free ride goes on either way."));
        Choose("First class");
        Assert.Single(Texts("10 more prizes along the line, 2 of them at once"));
        Choose("Not now");

        Panels.GetPanel(UIPopupIds.SeasonPass24hProgressReminder).ShowPopup();
        Rest();
        Choose("Have a look");
        Panels.GetPanel<PNL_SeasonPass_Popup>().UI_HowDoesItWork();
        Rest();
        Snap("pass-how");
        Press(Key.Escape);
        Rest();
        Assert.True(Panels.PanelIsActive(UIPopupIds.SeasonPassEvent));

        int coins = User.Currency.Coins;
        Now += TimeSpan.FromDays(15);
        Rest();
        Snap("pass-ended");
        Press(Key.Escape);
        Rest();
        Snap("pass-over");
        Assert.Single(Texts("All change"));
        Assert.Equal(coins + 100, User.Currency.Coins);
    }

    [Fact]
    public void Every_event_decoration_belongs_to_the_place_it_names()
    {
        StartGame(new Player());
        var tiers = VeyraServerSettings.Settings.ProgressionEventSettings.ProgressionEvents
            .SelectMany(one => (one.ProgressionEventTiers ?? [])
                .Concat((one as ProgressionEventSettings.SeasonPassEvent)?.PremiumEventTiers ?? []));

        foreach (var prize in tiers.SelectMany(tier => tier.eventDecorations ?? []))
        {
            Assert.True(Service.Get<HubDecorationService>().GetEnvironmentInfoFromDecorationHash(prize.decorationHash, out var info));
            Assert.Equal(prize.decorationSlotID, info.customisationCategoryIndex);
        }
    }
}
