using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.UI;

namespace Veyra.Tests.Match3;

/// <summary>Choosing, buying and using up boosters.</summary>
public sealed class BoosterFlowTests : LevelFlowTest
{
    [Theory]
    [InlineData("timed_booster_rainbowBlaster", BoosterType.Rainbow)]
    [InlineData("booster_bomb_60_min", BoosterType.Bomb)]
    [InlineData("booster_spiralbomb", BoosterType.SpiralBomb)]
    [InlineData("booster_stapler_60_min", null)]
    public void The_booster_type_is_derived_from_its_item_id(string id, BoosterType? type)
    {
        if (type is null) Assert.Throws<InvalidOperationException>(() => Match3BoosterService.GetBoosterItemType(id));
        else Assert.Equal(type, Match3BoosterService.GetBoosterItemType(id));
    }

    [Fact]
    public void Starting_a_level_uses_up_the_bought_booster_and_adds_a_timed_one_for_free()
    {
        Open(new Player { Level = 14, Items = { ["booster_rockets_60_min"] = 1, ["booster_rockets"] = 1 } }, () => SmallLevel(5, 9));
        var purchases = Collect<BoosterPurchasedEvent>();
        ClickObject("Rockets");
        Assert.Matches("^00:59:5", Read("Rockets/Timer"));
        Assert.StartsWith("It comes along", Read("Explanation"));

        ClickObject("Bomb");
        Reach(UIPopupIds.PopupBoosterBuy);
        Snap("buy");
        var purchase = Network.Hold("PurchaseItem");
        ClickObject("Buy");
        ClickObject("Buy");
        Press(Key.Escape);
        purchase.Release();
        StepUntil(() => !Panels.PanelIsActive(UIPopupIds.PopupBoosterBuy));
        Assert.Equal((14, "1", "booster_bomb"), (User.Currency.CoinTokens, Read("Bomb/Badge"), purchases.Single().BoosterId));
        Assert.True(Panels.PanelIsActive(UIPanelIds.Currency));

        ClickObject("Play");
        Pass(0.6f);
        Snap("intro");
        StepUntil(() => !Panels.PanelIsActive(UIPanelIds.IntroBoosters), seconds: LongFrame);
        Assert.Equal([BoosterType.Bomb, BoosterType.Rocket], Boosters.AppliedBoosters);
        Assert.Equal((0, 1), (Boosters.GetTotalOwnedBooster(BoosterType.Bomb), Boosters.GetTotalOwnedBooster(BoosterType.Rocket)));

        ClickObject("Stapler slot");
        Reach(UIPopupIds.PopupBoosterBuy);
        ClickObject("Buy");
        StepUntil(() => !Panels.PanelIsActive(UIPopupIds.PopupBoosterBuy));
        Assert.Equal((2, "3"), (User.Currency.CoinTokens, Read("Stapler slot/Badge")));

        ClickObject("Stapler slot");
        Snap("armed");
        Assert.Equal("Click a square to hit it.", Read("Hint"));

        Now += TimeSpan.FromHours(1);
        Assert.Empty(Boosters.GetAllActiveTimedBoosters());
    }

    [Fact]
    public void The_last_booster_can_be_used_only_once_even_if_the_server_is_slow()
    {
        Open(new Player { Level = 14, Items = { ["booster_stapler"] = 1 } }, () => SmallLevel(5, 9));
        Begin();
        var revoke = Network.Hold("RevokeItems");
        ClickObject("Stapler slot");
        Tap(0, 0);
        StepUntil(() => !Boosters.BoosterIsActive && Boosters.GetCurrentLevelBoostersUsedCount(BoosterType.Stapler) == 1);
        StepUntilRest();
        ClickObject("Stapler slot");
        Reach(UIPopupIds.PopupBoosterBuy);
        Assert.Null(Boosters.EnabledBooster);
        revoke.Release();
        ClickObject("Buy");
        StepUntil(() => !Panels.PanelIsActive(UIPopupIds.PopupBoosterBuy));
        Assert.Equal("3", Read("Stapler slot/Badge"));
    }

    [Fact]
    public void Running_out_of_moves_closes_the_booster_offer_but_its_purchase_still_arrives()
    {
        Open(new Player { Level = 14, Credits = 60 }, () => SmallLevel(1, 9));
        Begin();
        FirstMove();
        ClickObject("Stapler slot");
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupBoosterBuy));
        var purchase = Network.Hold("PurchaseItem");
        Panels.GetPanel<PNL_Popup_BoosterBuy>().UI_PurchaseButtonClicked();
        Reach(UIPanelIds.EORLose);
        ClickObject("Continue");
        Reach("PlayLevel");
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupBoosterBuy));
        purchase.Release();
        Pass(1);
        Assert.Equal("3", Read("Stapler slot/Badge"));
    }

    [Fact]
    public void A_late_booster_purchase_does_not_close_or_fulfil_the_next_offer()
    {
        Open(new Player { Level = 14, Credits = 60 }, () => SmallLevel(1, 9));
        Begin();
        FirstMove();
        ClickObject("Stapler slot");
        var purchase = Network.Hold("PurchaseItem");
        Panels.GetPanel<PNL_Popup_BoosterBuy>().UI_PurchaseButtonClicked();
        Reach(UIPanelIds.EORLose);
        while (Seek("Give up") is not null)
        {
            ClickObject("Give up");
            Pass(2);
        }
        Reach("PreGame");
        ClickObject("Bomb");
        Reach(UIPopupIds.PopupBoosterBuy);
        purchase.Release();
        Pass(1);
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupBoosterBuy));
        ClickObject("Close");
        Assert.Equal((3, false), (Boosters.GetTotalOwnedBooster(BoosterType.Stapler), Boosters.SingleBoosterIsLoaded(BoosterType.Bomb)));
    }

    [Fact]
    public void Gems_hit_by_a_booster_after_the_last_move_still_count()
    {
        Open(new Player { Level = 30, Items = { ["booster_spiralbomb"] = 1 } }, () => SmallLevel(1, 6));
        Begin();
        ClickObject("Spiral slot");
        Tap(2, 2);
        SecondMove();       // three blue gems; the bomb gets the others
        Reach("Rewards");
        Assert.Empty(Faults);
    }

    [Fact]
    public void Boosters_stay_locked_until_their_lesson_and_are_free_in_its_level()
    {
        Open(new Player { Level = 8 });
        ClickObject("Bomb");
        Assert.Equal(("Level 12", "This one opens at level 12."), (Read("Bomb/Locked"), Read("Explanation")));
        Snap("before-locked");
        Await(FSM_Match3.GoHome());

        DismissGreetings();
        Give("booster_bomb");
        User.CoreData.Match3Level = 12;
        Open(SmallLevel(5, 9));
        Assert.Null(Seek("Explanation"));
        Snap("before-free");
        Begin();
        Assert.Equal((4, 1), (Boosters.AppliedBoosters.Length, Boosters.GetTotalOwnedBooster(BoosterType.Bomb)));
        Assert.Equal(Match3BoosterService.PreLevelTypes.Sum(Boosters.GetBoosterSpawnCount), CountBombs());
    }

    [Fact]
    public void Boosters_explain_why_they_are_unavailable_in_a_level_with_another_lesson()
    {
        Open(new Player { Level = 18, LessonsLeft = [FTUESectionId.Match3_SpiralBooster], Items = new() { ["booster_bomb"] = 1 } });
        ClickObject("Bomb");
        Assert.Equal("Not here: Ines has something new to show you.", Read("Explanation"));
        Snap("before-left-out");
        Begin();
        Assert.Empty(Boosters.AppliedBoosters);
    }

    [Fact]
    public void A_starting_bomb_lands_elsewhere_if_its_square_is_taken_in_flight()
    {
        Open(new Player { Level = 14, Core = new { Streak = 5 } }, () => SmallLevel(5, 99));
        ClickObject("Play");
        Pass(0.5f);
        Assert.Equal(6, Rules.TurnsRemaining);
        var gems = Rules.BoardState.AllTiles.Where(tile => tile.Position.Y > 1).ToList();
        gems.ForEach(gem => gem.Invincible = true);
        StepUntil(() => !Panels.PanelIsActive(UIPanelIds.IntroBoosters), seconds: LongFrame);
        StepUntilRest();
        BoosterType[] streak = [BoosterType.Rocket, BoosterType.Bomb, BoosterType.Rainbow];
        Assert.Equal(streak.Sum(Boosters.GetBoosterSpawnCount), CountBombs());
        Assert.All(gems, gem => Assert.Same(gem, Rules.BoardState.Tiles[gem.Position]));
    }

    [Fact]
    public void Leaving_a_level_cancels_its_booster_intro()
    {
        Open(new Player { Level = 14, Items = { ["booster_bomb"] = 1 } }, () => SmallLevel(5, 9));
        ClickObject("Bomb");
        var revoke = Network.Hold("RevokeItems");
        ClickObject("Play");
        Await(FSM_Match3.GoHome());
        Assert.False(Panels.PanelIsActive(UIPanelIds.IntroBoosters));
        DismissGreetings();
        Open(SmallLevel(5, 9));
        revoke.Release();
        Begin();
        Assert.Equal(0, CountBombs());
    }
}
