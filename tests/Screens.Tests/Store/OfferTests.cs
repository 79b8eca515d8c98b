using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Store;
using Veyra.UI;
using static Veyra.Store.LimitedTimeOfferService;

namespace Veyra.Tests.Selling;

public sealed class OfferTests : StoreTest
{
    static LimitedTimeOfferService Offers => Service.Get<LimitedTimeOfferService>();

    [Fact]
    public void An_offer_starts_when_it_is_shown_sells_each_bundle_once_and_never_comes_back()
    {
        StartGame(new Player { Level = 21, Chapter = 2 });
        Rest(3);
        Snap("offer");
        Assert.StartsWith("71:59:", Offers.RemainingTimeText);

        Choose("$2.99");
        Choose("Take it");
        TakeResults();
        Snap("offer-bought");
        Assert.Equal((130, 800), (Credits, User.Currency.Coins));
        Assert.True(User.OwnsItem("booster_stapler"));

        Now += TimeSpan.FromDays(2.9);
        ComeBack();
        Open(UIPopupIds.PopupLTOBundles);
        Assert.Equal((1, 0), (Texts("$0.99").Count(), Texts("$2.99").Count()));

        Now += TimeSpan.FromDays(.1);
        Rest();
        Assert.False(IsOpen(UIPopupIds.PopupLTOBundles));
        Assert.False(Offers.CanShowLimitedTimeOffer(LimitedTimeOfferType.Starter) || Offers.StartLTO(LimitedTimeOfferType.Starter));
        AssertNoErrors();
    }

    [Theory]
    [InlineData(20, 5, null, ""), InlineData(21, 1, null, ""), InlineData(21, 3, null, "Starter ProgressPoint_A")]
    [InlineData(40, 4, LimitedTimeOfferType.ProgressPoint_A, "ProgressPoint_A ProgressPoint_B")]
    public void Offers_unlock_by_level_and_chapter_and_a_later_one_ends_earlier_ones(
        int level, int chapter, LimitedTimeOfferType? started, string open)
    {
        StartGame(new Player());
        User.CoreData.Match3Level = level;
        User.Narrative.SetStoryChapter(chapter);
        if (started is { } type) Offers.StartLTO(type);
        Assert.Equal(open, string.Join(' ', AllLimitedTimeOfferTypes.Where(Offers.CanShowLimitedTimeOffer)));
    }

    [Fact]
    public void A_bundle_bought_from_its_popup_is_no_longer_on_sale()
    {
        ComeHome(new Player { Level = 51, Chapter = 1, Core = new { PreWarmerReceived = true } });
        Open(UIPopupIds.PopupNoraVaneCourtPack);
        Snap("bundle");
        Choose("$6.99");
        Choose("Take it");
        Assert.Equal(220, Credits);
        Assert.False(IsOpen(UIPopupIds.PopupNoraVaneCourtPack));
        Assert.DoesNotContain(Wares.OnSaleInShop(), item => item.ItemId == "vx_bundle_noravane");
        AssertNoErrors();
    }

    [Fact]
    public void The_piggy_bank_opens_only_after_reaching_its_first_mark_and_then_hides_for_two_levels()
    {
        ComeHome(new Player { Level = 17, Chapter = 2, Core = new { PiggyBank = 56 } });
        Open(UIPanelIds.PiggyBank);
        Snap("piggy-saving");
        Choose("Open: $1.99");
        Assert.False(IsOpen(UIPopupIds.PopupPurchase));
        Choose("Keep saving");

        Win();
        PNL_Hub.HubInstance!.UI_PiggyBankClicked();
        Rest(2);
        Snap("piggy-bank");
        Choose("Open: $1.99");
        Snap("piggy-till");
        PressInFront("Take it");
        for (int i = 0; i < 4; i++)
        {
            Step(14, .02f);
            Snap($"piggy-knock-{i}");
        }
        Rest(4);
        Assert.Equal((80, 0, false), (Credits, PiggyBankService.CurrentAmount, IsOpen(UIPanelIds.PiggyBank)));
        Assert.True(FSM_HubWorld.InMainMenu);
        for (int wins = 0; wins < 3; wins++, Win()) Assert.False(PiggyBankService.CanDisplay);
        Assert.True(PiggyBankService.CanDisplay);
        AssertNoErrors();
    }

    [Fact]
    public void A_piggy_bank_emptied_after_the_last_level_returns_after_three_endless_wins()
    {
        StartGame(new Player { Level = Player.PastLastLevel, Chapter = 2, Core = new { ClaimedPiggyBankLvl = Player.PastLastLevel } });
        for (int wins = 0; wins < 3; wins++, Win()) Assert.False(PiggyBankService.CanDisplay);
        Assert.True(PiggyBankService.CanDisplay);
    }

    [Fact]
    public void A_piggy_bank_paid_for_but_not_opened_is_paid_out_at_the_next_start()
    {
        StartGame(new Player { Level = 20, Core = new { PiggyBank = 100 }, Items = { [PiggyBankService.ProductId] = 1 } });
        Rest();
        Assert.Equal((120, false), (Credits, User.OwnsItem(PiggyBankService.ProductId)));
    }
}
