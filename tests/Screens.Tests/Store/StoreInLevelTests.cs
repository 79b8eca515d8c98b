using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Store;
using Veyra.Tests.Match3;
using Veyra.UI;

namespace Veyra.Tests.Selling;

public sealed class StoreInLevelTests : LevelFlowTest
{
    [Fact]
    public void A_win_fills_the_piggy_bank_which_opens_on_the_win_screen_and_analytics_record_both()
    {
        var player = new Player { Level = 17, Chapter = 2, Core = new { PiggyBank = 56, FirstName = "Philippa" } };
        Open(player, () => SmallLevel(moves: 5, blues: 3));
        Begin();
        FirstMove();
        Reach("Rewards");
        Pass(3);
        var purses = PNL_Currency.Settings;
        Panels.GetPanel<PNL_Reward>().UI_OpenPiggyBank();
        Pass(1);
        Snap("piggy-over-win");
        Click("Open: $1.99");
        Pass(1);
        ClickObject("Buttons/Take");
        Pass(5);
        Snap("win-after-piggy");
        Assert.Equal((80, false), (User.Currency.CoinTokens, Panels.PanelIsActive(UIPanelIds.PiggyBank)));
        Assert.Equal((purses, "Match3.Rewards"), (PNL_Currency.Settings, GameFSM.FSM.CurrentStatePath));

        // The win's own coins haven't been collected yet.
        Assert.Equal(("80", "200"), (PNL_Currency.Instance.CoinTokensLabel.Text, PNL_Currency.Instance.CoinsLabel.Text));

        string file = File.ReadAllText(AnalyticsManager.FilePath);
        var told = file.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(JObject.Parse)
            .Where(line => (string?)line["name"] is "match3Event" or "lifeEvent" or "scEvent" or "hcEvent")
            .Select(
                line => (string?)(line["fields"]!["result"] ?? line["fields"]!["currency"] ?? line["fields"]!["status"] ?? line["name"]));
        Assert.Equal(["START", "lifeEvent", "WON", "CN", "ST", "GM"], told);
        Assert.DoesNotContain("Philippa", file);
    }

    [Theory]
    [InlineData(19, false), InlineData(18, true)]
    public void The_win_screen_shows_piggy_bank_credits_only_when_they_are_added(int openedAt, bool isShown)
    {
        Open(new Player { Level = 20, Chapter = 2, Core = new { ClaimedPiggyBankLvl = openedAt } }, () => SmallLevel(moves: 5, blues: 3));
        Begin();
        FirstMove();
        Reach("Rewards");
        Pass(3);
        Assert.Equal((isShown, isShown ? 4 : 0), (Texts("+ 4").Any(), User.CoreData.PiggyBank));
    }

    [Fact]
    public void The_plus_and_an_unaffordable_continue_open_the_store_and_the_character_makes_room()
    {
        Open(new Player { Level = 14, Credits = 1 }, () => SmallLevel(moves: 1, blues: 9));
        ClickObject("Credits");
        Reach(UIPanelIds.Store);
        Press(Key.Escape);
        Pass(1);
        Begin();
        FirstMove();
        Reach(UIPanelIds.EORLose);
        var effects = Service.Get<Match3EffectsService>();
        foreach (string way in (string[])["Credits", "Continue"])
        {
            ClickObject(way);
            Reach(UIPanelIds.Store);
            Assert.Null(effects.GetComponentInChildren<SkeletonAnimation>());
            Press(Key.Escape);
            Pass(1);
            Assert.NotNull(effects.GetComponentInChildren<SkeletonAnimation>());
        }
        Assert.True(FSM_Match3.IsIn("OutOfMoves"));
    }

    [Fact]
    public void An_unaffordable_booster_opens_the_store_which_returns_to_the_booster_offer()
    {
        Open(new Player { Level = 14, Credits = 1 }, () => SmallLevel(moves: 5, blues: 9));
        ClickObject("Bomb");
        Reach(UIPopupIds.PopupBoosterBuy);
        ClickObject("Buy");
        Pass(2);
        Snap("store-over-booster");
        Assert.NotEmpty(Texts("$4.99"));

        Press(Key.Escape);
        Pass(1);
        Assert.Equal((false, true), (Panels.PanelIsActive(UIPanelIds.Store), Panels.PanelIsActive(UIPopupIds.PopupBoosterBuy)));
        Assert.Equal(1, User.Currency.CoinTokens);
    }

    [Fact]
    public void The_store_does_not_let_the_player_spend_credits_reserved_for_a_continue()
    {
        Open(new Player { Level = 14, Credits = 20 }, () => SmallLevel(moves: 1, blues: 9));
        Begin();
        FirstMove();
        Reach(UIPanelIds.EORLose);
        ClickObject("Continue");
        Reach("PlayLevel");
        StepUntilRest();
        ClickObject("Stapler slot");
        Reach(UIPopupIds.PopupBoosterBuy);
        ClickObject("Buy");
        Reach(UIPanelIds.Store);
        Assert.Equal("8", PNL_Currency.Instance.CoinTokensLabel.Text);

        var purchase = Service.Get<IStoreService>().Purchase("vx_purse_small");
        Pass(1);
        Assert.Single(Texts("You need 2 more. The gifts and the upper shelf can help."));
        Click("Got it");
        Assert.False(Await(purchase));
    }
}
