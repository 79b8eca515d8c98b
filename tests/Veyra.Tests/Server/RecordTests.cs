using Backend.Client;
using Larkspur.Events;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.Tests.Server;

/// <summary>Nothing is lost and nothing paid twice, through the game's own record and a real server.</summary>
public sealed class RecordTests : PlayedGameTest
{
    static Task<JToken> Win(int coins) => User.RunGenericUpdateServerScript("Entity-CompleteMatch3Level", new()
    {
        ["Level"] = User.CurrentMatch3Level ^ ServerService.GetStableServerHash(User.UserData.UserMasterId),
        ["CoinsEarned"] = coins,
        ["AddProgressionEventPoints"] = false,
        ["AddSeasonPassEventPoints"] = false,
        ["CascadeEventGivenPoints"] = 0,
        ["LevelDifficulty"] = 0,
        ["AddLife"] = false,
        ["LivesData"] = JObject.FromObject(User.CoreData.Lives),
        ["Streak"] = User.CoreData.Streak,
    });

    [Fact]
    public void A_new_player_gets_an_account_and_money_and_keeps_all_progress_after_a_restart()
    {
        StartGame();
        Assert.Equal((true, 200, 20, 5), (User.IsNewUser, User.Currency.Coins, User.Currency.CoinTokens, User.CoreData.Lives.CurrentLives));
        Assert.Contains("NewUserSetup", Network.Calls);
        string id = User.UserData.UserMasterId;
        List<(string, int)> received = [];
        EventManager.Listen<CurrencyReceivedEvent>((_, money) => received.Add((money.CurrencyCode, money.Amount)));

        Await(Win(coins: 75));
        Assert.Equal([("CN", 75), ("ST", 1)], received);
        User.CoreData.Lives.ConsumeLife();
        User.Narrative.SetChapterTaskCompleted(0, 2, true);
        SaveData.SetString("like a date", "2024-01-02T03:04:05.000+02:00");
        Await(Task.WhenAll(User.SaveCoreDataAsync("test"), User.SaveAllUserFilesAsync("test")));

        RestartGame();
        Assert.Equal((id, 2, 275, 1), (User.UserData.UserMasterId, User.CurrentMatch3Level, User.Currency.Coins, User.Currency.Stars));
        Assert.Equal((4, "001"), (User.CoreData.Lives.CurrentLives, User.Narrative.CompletedTasksThisChapter));
        Assert.Equal("2024-01-02T03:04:05.000+02:00", SaveData.GetString("like a date"));
        Assert.DoesNotContain("NewUserSetup", Network.Calls);
        Assert.DoesNotContain(Log, line => line.Kind > LogKind.Warning);
    }

    [Fact]
    public void A_purchase_whose_answer_is_lost_is_paid_once()
    {
        StartGame(new Player { Level = 30, Credits = 500, Coins = 5000 });
        var item = ServerService.CatalogItems.First(item => item.VirtualCurrencyPrices?.ContainsKey("GM") == true
            && item.BundleItems.Count > 0);
        Network.LoseAnswer("PurchaseItem");
        Await(User.PurchaseItemAsync(item, "GM"));
        Assert.Equal(2, Network.Calls.Count(call => call == "PurchaseItem"));
        Assert.Equal(500 - (int)item.VirtualCurrencyPrices!["GM"], Await(User.FetchInventory()).VirtualCurrency["GM"]);
    }

    [Fact]
    public void A_used_booster_is_not_consumed_again_when_the_inventory_refresh_fails()
    {
        StartGame(new Player { Items = { ["booster_bomb"] = 5 } });
        IInventoryItem Bombs() => User.Inventory!.Items.Single(item => item.ItemId == "booster_bomb");
        Network.Fail("GetInventory", times: 2);
        Await(User.RevokeItem(Bombs(), 1));
        Await(AsyncCall.TrySaveProgress(() => User.RevokeItemsAsync([new() { Item = Bombs(), Count = 1 }])));
        Network.Mend();
        Await(User.FetchInventory());
        Assert.Equal(3, Bombs().Count);
    }

    [Theory]
    [InlineData("GetInventory"), InlineData("PurchaseItem")]
    public void A_late_answer_does_not_undo_a_purchase_made_meanwhile(string slowCall)
    {
        StartGame(new Player { Level = 7, Credits = 500 });
        var item = ServerService.CatalogItems.First(item => item.VirtualCurrencyPrices?.ContainsKey("GM") == true
            && item.BundleItems.Count > 0);
        var slow = Network.HoldAnswer(slowCall);
        var first = slowCall == "GetInventory" ? User.FetchInventory() : User.PurchaseItemAsync(item, "GM");
        StepUntil(() => slow.IsWaiting);
        var second = User.PurchaseItemAsync(item, "GM");
        Step(5, 0.02f);
        slow.Release();
        Await(Task.WhenAll(first, second));

        int shown = User.Currency.CoinTokens;
        Assert.Equal(Await(User.FetchInventory()).VirtualCurrency["GM"], shown);
    }

    [Theory]
    [InlineData("CompleteMatch3Level"), InlineData("GetPlayerData"), InlineData("SetObjects")]
    public void A_save_that_overlaps_a_win_loses_nothing(string slowCall)
    {
        StartGame(new Player { Level = 7 });
        var slow = Network.HoldAnswer(slowCall);
        var both = Task.WhenAll(User.SaveCoreDataAsync("before", onlySaveIfChanged: false), Win(coins: 50));
        Step(5, 0.02f);
        var third = User.SaveCoreDataAsync("meanwhile", onlySaveIfChanged: false);
        Step(5, 0.02f);
        Assert.True(slow.IsWaiting);
        slow.Release();
        Await(Task.WhenAll(both, third));

        User.CoreData.FirstName = "Ada";
        Await(User.SaveCoreDataAsync("after"));
        RestartGame();
        Assert.Equal((8, 250, "Ada"), (User.CurrentMatch3Level, User.Currency.Coins, User.CoreData.FirstName));
    }

    [Fact]
    public void A_late_server_answer_does_not_undo_changes_made_in_the_game_meanwhile()
    {
        StartGame(new Player { Level = 7 });
        SaveData.SetInt("cats", 1);
        SaveData.SetBool("left", true);
        Await(SaveData.SaveAsync("before"));
        (string Function, Func<Task> Run, Action Change)[] calls =
        [
            ("CompleteMatch3Level", () => Win(coins: 50), () => User.CoreData.FirstName = "Ada"),
            ("ClaimStoreDailyReward",
                () => User.RunGenericUpdateServerScript("Entity-ClaimStoreDailyReward", new() { ["watchedAd"] = false }),
                () => User.SecondaryData.Match3TapControlScheme = true),
            ("ClaimRewards", () => User.RunGenericUpdateServerScript("Entity-ClaimRewards", new() { ["claimKey"] = "GRw_0-4" }), () =>
            {
                SaveData.SetInt("cats", 2);
                User.GenericData.BoolSaveData.Remove("left");
            }),
        ];
        foreach (var (function, run, change) in calls)
        {
            var slow = Network.HoldAnswer(function);
            var answered = run();
            StepUntil(() => slow.IsWaiting);
            change();
            var saved = Task.WhenAll(User.SaveCoreDataAsync("meanwhile"), SaveData.SaveAsync("meanwhile"));
            Step(5, 0.02f);
            slow.Release();
            Await(Task.WhenAll(answered, saved));
        }
        AssertAllStands();
        Await(Task.WhenAll(User.SaveCoreDataAsync("after"), SaveData.SaveAsync("after")));
        RestartGame();
        AssertAllStands();

        static void AssertAllStands()
        {
            Assert.Equal((8, 22, "Ada", true), (User.CurrentMatch3Level, User.Currency.CoinTokens, User.CoreData.FirstName,
                User.SecondaryData.Match3TapControlScheme));
            Assert.Equal((2, false, true), (SaveData.GetInt("cats"), SaveData.GetBool("left"), SaveData.GetBool("GRw_0-4")));
        }
    }

    [Fact]
    public void An_outdated_server_answer_is_not_mistaken_for_a_save_by_another_device()
    {
        StartGame(new Player { Level = 7 });
        var earlier = JObject.FromObject(User.CoreData);
        foreach (string name in (string[])["Ada", "Grace"])
        {
            User.CoreData.FirstName = name;
            Await(User.SaveCoreDataAsync(name));
            User.UpdateUserCoreData(earlier.DeepClone());
        }
        Assert.Empty(Texts("A newer save"));
        RestartGame();
        Assert.Equal("Grace", User.CoreData.FirstName);
    }

    [Fact]
    public void Items_removed_by_the_server_disappear_from_the_inventory_in_the_game()
    {
        StartGame(new Player { Items = { ["booster_bomb"] = 1, ["booster_rockets"] = 1 } });
        string bomb = User.Inventory!.Items.Single(item => item.ItemId == "booster_bomb").ItemInstanceId;
        User.UpdateInventoryChanges(JObject.FromObject(new { removedItems = new[] { bomb } }));
        Assert.Equal(["booster_rockets"], User.Inventory.Items.Select(item => item.ItemId).Where(id => id.StartsWith("booster")));
    }

    [Fact]
    public void Reverting_a_value_after_an_unanswered_save_saves_it_again()
    {
        StartGame(new Player());
        Task Save(int cats)
        {
            SaveData.SetInt("cats", cats);
            return SaveData.SaveAsync("test");
        }
        Await(Save(1));
        Network.LoseAnswer("SetPlayerData", times: 2);
        Assert.Throws<HttpRequestException>(() => Await(Save(2)));
        Await(Save(1));
        RestartGame();
        Assert.Equal(1, SaveData.GetInt("cats"));
    }

    [Fact]
    public void A_newer_save_from_another_device_is_kept_and_the_game_can_quit_while_loading()
    {
        StartGame(new Player());
        Await(Service.Get<ILoadingTransitionService>().StartTransition(LoadingTransitionId.EnterMatch3));
        var theirs = JObject.FromObject(new GenericData { ObjVer = User.GenericData.ObjVer + 1, IntSaveData = { ["cats"] = 2 } });
        Await(ServerService.Server.UserData.SaveAsync(SaveKeys.GenericData, theirs, UserDataStorageType.LargeAndModerate, "elsewhere"));

        SaveData.SetInt("cats", 1);
        var save = SaveData.SaveAsync("here");
        StepUntil(() => Texts("A newer save").Any());
        Settle();
        Click("Quit");
        StepUntil(() => GameLoop.IsQuitting);
        Assert.False(save.IsCompleted);
        RestartGame();
        Assert.Equal(2, SaveData.GetInt("cats"));
    }

    [Fact]
    public void The_game_asks_to_try_again_while_the_server_is_down_and_then_continues()
    {
        Store(new Player { Level = 3 });
        Network.IsDown = true;
        BeginToStartGame();
        TryAgainWithTheServerBack();
        StepUntil(() => Larkspur.GameFramework.GameFrameworkBootstrapper.FrameworkInitialised);

        Network.IsDown = true;
        var win = AsyncCall.TrySaveProgress(() => Win(coins: 10));
        TryAgainWithTheServerBack();
        Await(win);
        Assert.Equal((4, 210), (User.CurrentMatch3Level, User.Currency.Coins));

        static void TryAgainWithTheServerBack()
        {
            StepUntil(() => Texts("Try again").Any());
            Settle();
            Network.IsDown = false;
            Click("Try again");
        }
    }

    [Fact]
    public void A_full_disk_is_reported_as_such_and_not_as_a_server_error()
    {
        StartGame(new Player());
        User.CoreData.FirstName = "Ada";
        Network.Fail("SetObjects", ApiErrorCode.StorageOutOfReach, times: 2);
        var save = AsyncCall.TrySaveProgress(() => User.SaveCoreDataAsync("test"));
        StepUntil(() => Texts("The game can't save").Any());
        Settle();
        Snap("disk-full");
        Click("Try again");
        Await(save);
        RestartGame();
        Assert.Equal("Ada", User.CoreData.FirstName);
    }

    [Fact]
    public void Continuing_from_the_backup_of_a_damaged_game_tells_the_player()
    {
        StartGame(new Player { Level = 7 });
        CloseGame();
        File.WriteAllText(Path.Combine(AppFolders.Data, ServerConnection.DatabaseFile), "My diary");
        BeginToStartGame();
        StepUntil(() => Texts("Your saved game was damaged. You go on from our copy of\n"
            + $"{ServerConnection.RestoredFrom:yyyy-MM-dd HH:mm}\nThe damaged file is kept beside it.").Any());
        Settle();
        Snap("copy-taken");
        Click("Got it");
        StepUntil(() => Larkspur.GameFramework.GameFrameworkBootstrapper.FrameworkInitialised);
        Assert.Equal(7, User.CurrentMatch3Level);
    }

    [Fact]
    public void An_expired_login_is_renewed_once_without_losing_unsaved_changes()
    {
        StartGame(new Player());
        var record = User;
        SaveData.SetBool("unsaved", true);
        User.CoreData.FirstName = "Ada";
        Now = Now.AddDays(45);
        Network.Calls.Clear();
        Await(Task.WhenAll(User.FetchInventory(), SaveData.SaveAsync("late"), User.SaveCoreDataAsync("late")));
        Assert.Same(record, User);
        Assert.Single(Network.Calls, "Login");
        RestartGame();
        Assert.Equal((true, "Ada"), (SaveData.GetBool("unsaved"), User.CoreData.FirstName));
    }
}
