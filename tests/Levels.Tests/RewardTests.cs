using Larkspur.Events;
using Veyra.Core;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;
using Veyra.Tests.Match3;
using Veyra.UI;

namespace Veyra.Tests.UI;

/// <summary>Reward cards, small rewards, and the popup that shows what was bought or claimed.</summary>
public sealed class RewardTests : LevelFlowTest
{
    /// <summary>The picture and text of each card on the popup.</summary>
    static string Cards =>
        string.Join(", ", Find("Cards").GetComponentsInChildren<GenericItem_Card>().Select(card => Describe(card.Object)));

    static string Describe(SceneObject thing)
    {
        var icon = thing.GetComponentsInChildren<Image>().First(image => image.Object.Name == "Icon");
        return $"{icon.Sprite?.Name} {thing.GetComponentInChildren<Label>()!.Text}";
    }

    void Deal<T>(T record) where T : struct
    {
        EventManager.Fire(this, record);
        Reach(UIPopupIds.PopupPurchaseSuccessful);
        Pass(2);
    }

    [Fact]
    public void The_reward_popup_lists_what_was_received_and_returns_to_the_store_only_after_a_purchase()
    {
        ComeHome(new Player { Level = 36, Chapter = 2 });
        Deal(new MailboxItemClaimedEvent { RewardId = "GM", RewardAmount = 30 });
        Assert.Equal("credit 30", Cards);
        Deal(new MailboxItemClaimedEvent { RewardId = "booster_bomb", RewardAmount = 3 });
        Assert.Equal("booster-bomb 3", Cards);
        Deal(new GoalRewardClickedEvent { RewardItemId = "booster_bomb" });
        Assert.Equal("booster-bomb 1", Cards);
        ClickObject("Claim");
        Pass(1);
        Assert.Null(ModalPanel.Top);

        Deal(new ShowStorePurchasesScreen { bundleCode = "vx_bundle_graduate" });
        Snap("results-rows");
        Deal(new ShowStorePurchasesScreen { bundleCode = "vx_evening_off" });
        Assert.Equal("heart-endless 120 min", Cards);
        ClickObject("Claim");
        Reach(UIPanelIds.Store);
    }

    [Fact]
    public void Event_prizes_are_totalled_and_clothes_and_furniture_get_their_own_pages()
    {
        ComeHome(new Player { Level = 8 });
        var tiers = VeyraServerSettings.Settings.ProgressionEventSettings.FindEvent("LostProperty")!.ProgressionEventTiers!;
        string garment = ServerService.CatalogItems.First(item => item.ItemId.StartsWith("vx_prize_")).ItemId;
        Deal(new ShowProgressionEventRewards
        {
            bundleCodes = ["vx_gift_hearts", "vx_gift_credits_05", "vx_gift_stapler", "vx_gift_credits_05"],
            enviroItems = [.. tiers.SelectMany(tier => tier.eventDecorations ?? [])],
        });
        Snap("results");
        Assert.Equal("credit 10, booster-stapler 1, heart-endless 30 min", Cards);
        Assert.Null(Seek("Claim"));
        ClickObject("Next");
        Pass(2);
        Snap("results-rooms");
        Assert.Equal(3, Find("Cards").GetComponentsInChildren<Image>().Count(image => image is { Object.Name: "Icon", Enabled: true }));

        Deal(new ShowProgressionEventRewards { bundleCodes = [garment], enviroItems = [] });
        Snap("results-styles");
        Assert.Matches("^credit 5, [^,]* New$", Cards);      // of the twins for women and men, the player's own
    }

    [Fact]
    public void A_small_reward_shows_the_icon_and_amount_for_any_kind_of_item_id()
    {
        StartGame(new Player());
        var reward = ContentCatalogue.Load<SceneObject>("screens/rewards/reward").Instantiate().GetComponent<UI_BoosterRewardDisplay>()!;
        (string Id, int Times, string Shown, bool IsEndless)[] cases =
        [
            ("vx_bundle_3heels", 1, "booster-stapler 3", false),
            ("booster_bomb_60_min", 2, "booster-bomb 120 min", true),
            ("vx_gift_hearts", 1, "heart-endless 30 min", false),
            ("vx_gift_coins_050", 2, "coin 100", false),
            ("GM", 7, "credit 7", false),
        ];
        foreach (var (id, times, shown, isEndless) in cases)
        {
            reward.Show(id, times);
            Frames(1);
            Assert.Equal((shown, isEndless), (Describe(reward.Object), reward.Transform.Find("Body/Endless")!.Object.ActiveSelf));
        }
        var leaf = ContentCatalogue.Load<SceneObject>("screens/home/daily/leaf").Instantiate().GetComponent<UI_DailyRewardCard>()!;
        leaf.BindReward(new Reward { Type = RewardType.Item, Id = "vx_purse_small", Amount = 1 }, 1, PrizeState.Waiting);
        Assert.Equal("coins-2", leaf.IconSprite?.Name);
    }

    [Fact]
    public void A_room_prize_adds_up_the_times_of_the_same_booster()
    {
        StartGame(new Player());
        const string bare = "thing_without_icon";
        ((IList<ICatalogItem>)ServerService.CatalogItems).Add(new BackendCatalogItem(new() { ItemId = bare }));
        ((IList<ICatalogItem>)ServerService.CatalogItems).Add(new BackendCatalogItem(new()
        {
            ItemId = "booster_bomb_15_min", ItemClass = "timed_booster_bomb", Consumable = new() { UsagePeriod = 900 },
        }));
        var prize = ContentCatalogue.Load<SceneObject>("screens/rooms/present").Instantiate()
            .GetComponentInChildren<UI_DecorationProgressBarPrize>(includeInactive: true)!;
        prize.Object.SetActive(true);
        string[] items = ["booster_bomb_60_min", "booster_bomb", "booster_bomb_15_min", "boaster_bomb", "booster_bomb", bare];
        prize.SetRewards(items.Select(item => new NarrativeProgressionItem(new Reward { Id = item, Amount = 1 })));
        var shown = prize.Object.GetComponentsInChildren<UI_BoosterRewardDisplay>().Select(display => Describe(display.Object));
        Assert.Equal(["booster-bomb 75 min", "booster-bomb 2"], shown);
        Assert.Collection(Log.Where(line => line.Kind == LogKind.Error),
            line => Assert.StartsWith("Cannot find catalog item for reward boaster_bomb.", line.Message),
            line => Assert.StartsWith($"Couldn't find reward '{bare}' in sprite dictionary!", line.Message));
    }

    [Fact]
    public void A_reward_card_reports_its_reveal_once_and_ignores_an_empty_reward()
    {
        StartGame(new Player());
        var card = ContentCatalogue.Load<SceneObject>("screens/rewards/card-currency").Instantiate().GetComponent<RewardCard_Currency>()!;
        card.Initialise();
        card.SetData(new Reward { Id = "CN", Amount = 600 });
        card.SetData(new Reward { Id = "GM", Amount = 0 });
        int reveals = 0;
        card.Show(() => reveals++);
        Pass(1);
        card.AnimEvent_RevealCompleted();
        Assert.Equal((1, "CN", "coins-3 600"), (reveals, card.CurrencyCode, Describe(card.Object)));
    }
}
