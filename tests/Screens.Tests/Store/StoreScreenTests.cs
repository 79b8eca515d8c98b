using Backend.Server;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Store;
using Veyra.UI;

namespace Veyra.Tests.Selling;

public sealed class StoreScreenTests : StoreTest
{
    static readonly Player regular = new() { Level = 10, Chapter = 1 };

    static List<string> HearPurchases()
    {
        List<string> heard = [];
        Service.Get<IStoreService>().OnPurchase += (item, bought) => heard.Add($"{item} {bought}");
        return heard;
    }

    [Fact]
    public void A_credit_pack_is_granted_once_despite_repeated_clicks_and_a_lost_reply()
    {
        ComeHome(regular);
        var heard = HearPurchases();
        Open(UIPanelIds.Store);
        Snap("store");

        Choose("$4.99");
        Snap("purchase");
        Assert.Single(Texts("This is a pretend purchase.\nNothing is charged."));
        Press(Key.Escape);
        Rest();
        Assert.True(IsOpen(UIPanelIds.Store));
        Assert.Equal(20, Credits);

        Choose("$4.99");
        Network.LoseAnswer("RedeemReceipt");
        var held = Network.Hold("RedeemReceipt");
        Choose("Take it");
        Choose("$4.99");
        Assert.False(IsOpen(UIPopupIds.PopupPurchase));
        held.Release();
        TakeResults();

        Assert.Equal(2, Network.Calls.Count(call => call == "RedeemReceipt"));
        Assert.Equal(["vx_coinpack_three False", "vx_coinpack_three True"], heard);
        ComeBack();
        Assert.Equal(170, Credits);
    }

    [Fact]
    public void Credits_buy_coins_and_hearts_but_not_more_than_the_player_can_afford()
    {
        ComeHome(regular with { Credits = 45 });
        Open(UIPanelIds.Store);
        Choose("10");
        Snap("purchase-for-credits");
        Choose("Take it");
        TakeResults();
        Assert.Equal((35, 500), (Credits, User.Currency.Coins));

        Choose("60");
        Snap("too-dear");
        Assert.Single(Texts("You need 25 more. The gifts and the upper shelf can help."));
        Choose("Got it");

        var purchase = Service.Get<IStoreService>().Purchase("vx_evening_off");
        Rest();
        Choose("Take it");
        Assert.True(Await(purchase));
        Assert.Equal(5, Credits);
        Assert.Equal(120, User.CoreData.Lives.InfiniteLivesTimeRemaining.TotalMinutes, tolerance: 1);
        AssertNoErrors();
    }

    [Fact]
    public void Only_the_first_credit_pack_counts_double()
    {
        Store(regular);
        foreach (var (shown, credits) in new[] { ("50", 70), ("25", 95) })
        {
            OpenServer();
            var server = ServerConnection.Embedded;
            server.Content = server.Content.With(ServerContent.RemoteConfigFile, values => values["double_hc_on_first_purchase"] = true);
            StartGame();
            DismissGreetings();
            Open(UIPanelIds.Store);
            Snap($"store-pack-of-{shown}");
            Assert.Equal(shown == "50", Texts("50").Any());
            Choose("$0.99");
            Choose("Take it");
            Assert.Equal(credits, Credits);
            CloseGame();
        }
    }

    [Fact]
    public void The_player_is_told_when_the_server_accepts_no_pretend_purchases()
    {
        ComeHome(regular);
        ServerConnection.Embedded.Options = ServerConnection.Embedded.Options with { PretendPurchases = false };
        var heard = HearPurchases();
        Open(UIPanelIds.Store);
        Choose("$0.99");
        Choose("Take it");
        Assert.Single(Texts("The till is closed"));
        Choose("Got it");
        Assert.Equal(["vx_coinpack_one False"], heard);
        Assert.Equal(20, Credits);
    }

    [Fact]
    public void Store_gifts_pay_once_per_period_and_the_second_only_after_a_fully_watched_ad()
    {
        ComeHome(regular);
        Open(UIPanelIds.Store);
        PressInFront("Take it");
        Step(20, .02f);
        Snap("gift-flying");
        Rest(2);
        Assert.Equal((22, "22"), (Credits, PNL_Currency.Instance.CoinTokensLabel.Text));
        Assert.False(Await(Service.Get<StoreDailyRewardService>().ClaimDailyReward()));

        Choose("Watch");
        Snap("house-notice");
        Assert.Equal(0, Audio.GetVolume(SoundCategory.Music));
        Press(Key.Escape);
        Rest();
        Assert.Equal((22, 1), (Credits, Audio.GetVolume(SoundCategory.Music)));

        Choose("Watch");
        Rest(7);
        Snap("gifts-taken");
        Assert.Equal(24, Credits);
        Assert.Empty(Texts("Watch"));

        // Both come back while the store stays open.
        Now += TimeSpan.FromHours(4);
        Rest();
        Assert.Equal((1, 0), (Texts("Watch").Count(), Texts("Take it").Count()));
        Now += TimeSpan.FromHours(18.5);
        Rest();
        Choose("Take it");
        Assert.Equal(26, Credits);
        AssertNoErrors();
    }

    [Fact]
    public void A_bundle_is_on_sale_from_its_level_until_bought_or_for_three_days()
    {
        ComeHome(regular with { Level = 51 });
        Open(UIPanelIds.Store);
        Snap("store-bundles");
        Assert.Single(Texts("Starter pack"));
        var purchase = Service.Get<IStoreService>().Purchase("vx_bundle_graduate");
        Rest();
        Snap("purchase-long");
        Choose("Take it");
        Assert.True(Await(purchase));
        Rest(6);

        Now += TimeSpan.FromDays(2);
        ComeBack();
        Open(UIPanelIds.Store);
        Assert.Equal((1, 0), (Texts("Starter pack").Count(), Texts("Graduate pack").Count()));
        Now += TimeSpan.FromDays(1);
        Rest();
        Assert.Empty(Texts("Starter pack"));
        AssertNoErrors();
    }

    [Fact]
    public void Closing_the_store_restores_the_previous_currency_display()
    {
        ComeHome(regular);
        int closings = 0;
        EventManager.Listen<StoreMenuClosedEvent>(() => closings++);
        var starsOnly = new PNL_Currency.CurrencySettings { Stars = true };
        PNL_Currency.ToggleVisibleCurrencies(starsOnly);
        Panels.Hide(UIPanelIds.Currency);

        Open(UIPanelIds.Store);
        Assert.True(IsOpen(UIPanelIds.Currency) && PNL_Currency.Settings.CoinTokens);
        Press(Key.Escape);
        Rest();
        Assert.Equal((starsOnly, false, 1), (PNL_Currency.Settings, IsOpen(UIPanelIds.Currency), closings));

        Panels.GetPanel<PNL_Store>().UI_CloseStore();
        Assert.Equal((starsOnly, 2), (PNL_Currency.Settings, closings));
    }
}
