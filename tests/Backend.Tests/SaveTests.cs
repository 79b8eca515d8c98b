using System.Net;
using static Backend.Tests.Player;

namespace Backend.Tests;

/// <summary>Who owns which member of a saved object, and how versions keep a save and an answer from undoing each other.</summary>
public sealed class SaveTests : ServerTest
{
    static object Lives(int extraLives) => new { extraLives, rechargeTimes = Array.Empty<long>() };

    static long? VersionInMap(Player player, string id) => (long?)player.LoadData("SaveDataVersions")["ObjectVersions"]![id];

    [Fact]
    public void A_late_save_keeps_both_the_level_won_meanwhile_and_its_own_changes()
    {
        var player = NewPlayer();
        player.Save("CoreData", new { ObjVer = 5, FirstName = "Ada", Match3Level = 1, Lives = Lives(0) });
        var snapshot = new { ObjVer = 6, FirstName = "Bea", Match3Level = 1, Lives = Lives(0), Streak = 0 };
        var answered = player.WinNext(new { AddLife = true })["coreData"]!;
        player.Save("CoreData", snapshot);

        var core = player.Core;
        Assert.Equal((2, 1, 1), ((int)core["Match3Level"]!, (int)core["Lives"]!["extraLives"]!, (int)core["Streak"]!));
        Assert.Equal(("Bea", 1005, 1005), ((string?)core["FirstName"], (int)core["ObjVer"]!, (int)answered["ObjVer"]!));
        Assert.Equal(6, VersionInMap(player, "UserCoreData"));

        player.Save("CoreData", new { ObjVer = 1006, Lives = Lives(0), Streak = 0 });
        Assert.Equal((0, 0), ((int)player.Core["Lives"]!["extraLives"]!, (int)player.Core["Streak"]!));
    }

    [Fact]
    public void A_late_save_by_a_developer_does_not_undo_a_win()
    {
        var player = NewPlayer();
        player.WinNext();
        AsDeveloper(() => player.Save("CoreData", new { ObjVer = 1, Match3Level = 1 }));
        Assert.Equal(2, (int)player.Core["Match3Level"]!);
    }

    [Fact]
    public void Only_saving_an_object_changes_its_entry_in_the_version_map()
    {
        var player = NewPlayer();
        player.SaveData("Narrative", new { ObjVer = 7, StoryChapter = 1 });
        player.SaveData("Narrative", new { ObjVer = 3, StoryChapter = 2 });
        player.SaveData("SaveDataVersions", new { ObjectVersions = new { Narrative = 99, Goals = 99 } });
        player.Run("CompleteTask", new { coreData = new { ObjVer = 4 }, rewards = Array.Empty<object>() });
        Assert.Equal("""{"Narrative":7}""", player.LoadData("SaveDataVersions")["ObjectVersions"]!.ToText());
        Assert.Equal("""{"ObjVer":7,"StoryChapter":2}""", player.LoadData("Narrative").ToText());
    }

    [Fact]
    public void A_forged_save_cannot_change_values_that_the_server_owns()
    {
        var player = NewPlayer();
        player.Run("ClaimRewards", new { claimKey = "GRw_near" });
        player.Run("ClaimStoreDailyReward", new { watchedAd = false });
        player.Save("CoreData", new { ObjVer = 9, Match3Level = 70, Rep = 999, PiggyBank = 120, Streak = 9, CR = 2 });
        player.Save("SecondaryData", new { ObjVer = 2000, DailyReward = new { }, dailyreward = new { }, completedFTUE = new[] { 1 } });
        player.Save("Goals", new { Points = 19, Rewards = new[] { "vx_coinpack_six" }, GoalDate = "2026-01-05T00:00:00" });
        player.Save("Dev", new { ShowAllBundles = true });
        player.SaveData("GenericData.json", new { ObjVer = 2000, BoolSaveData = new { GRw_far = true, Seen = true } });
        player.SaveData("SeasonPassChests", new { PremiumActivated = true, ShowPopupFlag = true });
        player.SaveData("startedNarrativeTasks", new { startedTasks = new[] { "2-0" } });

        var core = player.Core;
        Assert.Equal((1, null, null), ((int)core["Match3Level"]!, core["Rep"], core["PiggyBank"]));
        Assert.Equal((0, 2), ((int)core["Streak"]!, (int)core["CR"]!));
        Assert.Equal(["DailyReward", "ObjVer", "completedFTUE"], KeysOf(player.Load("SecondaryData")));
        Assert.NotNull(player.Load("SecondaryData")["DailyReward"]!["LastStoreRewardUTC"]);
        Assert.Equal("""{"GoalDate":"2026-01-05T00:00:00","Rewards":[]}""", player.Load("Goals").ToText());
        Assert.DoesNotContain("Dev", ResultOf(player.Data.GetObjectsAsync()).Objects.Keys);
        Assert.Equal("""{"Seen":true,"GRw_near":true}""", player.LoadData("GenericData.json")["BoolSaveData"]!.ToText());
        Assert.Equal("""{"ShowPopupFlag":true}""", player.LoadData("SeasonPassChests").ToText());
        Assert.Empty(player.LoadData("startedNarrativeTasks")["startedTasks"]!);
    }

    [Fact]
    public void Server_functions_tolerate_nonsense_in_saved_data()
    {
        var player = NewPlayer();
        player.Save("CoreData", new { Lives = new { extraLives = "many", rechargeTimes = new object[] { "soon", 1.5 } }, FirstName = 5 });
        player.Save("Goals", new { Goals = 7 });
        player.SaveData("Narrative", "nonsense");
        player.Run("RechargeLives");
        player.Run("UpdateEvents");
        player.Run("ClaimGoals", new { goals = new[] { new { id = "a", generatorId = "goals/all" } } });
        Assert.Equal(20, player.Credits);
    }

    [Theory]
    [InlineData("""{"When":"2026-01-31T18:00:00.1200000+02:00","Text":"Zoë 🙂"}"""), InlineData("{}"), InlineData("[1,2]")]
    public void Data_owned_by_the_game_is_returned_exactly_as_it_was_saved(string json)
    {
        var player = NewPlayer();
        ResultOf(player.Api.SetPlayerDataAsync(new Dictionary<string, string> { ["Own"] = json }));
        player.Save("Own", Wire.Parse(json));
        Assert.Equal(json, ResultOf(player.Api.GetPlayerDataAsync()).Data["Own"]);
        Assert.Equal(json, ResultOf(player.Data.GetObjectsAsync()).Objects["Own"].ToText());
    }

    [Fact]
    public void A_save_with_an_oversized_object_or_too_many_keys_stores_nothing()
    {
        var player = NewPlayer();
        var large = new Dictionary<string, string> { ["Small"] = "1", ["Large"] = $"\"{new string('x', 256 * 1024)}\"" };
        var many = Enumerable.Range(0, 64).ToDictionary(number => $"Key{number}", _ => "1");
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(player.Api.SetPlayerDataAsync(large)));
        // Friend lists read it, for the names.
        var core = new Dictionary<string, JToken> { ["CoreData"] = new JObject { ["FirstName"] = new string('x', 8 * 1024) } };
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(player.Data.SetObjectsAsync(core)));
        Assert.Null(ErrorOf(player.Api.SetPlayerDataAsync(many)));
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(player.Api.SetPlayerDataAsync(new Dictionary<string, string> { ["A"] = "1" })));
        Assert.Null(ErrorOf(player.Api.SetPlayerDataAsync(many)));
        Assert.Equal(64, Count("objects WHERE store = 'data'"));
    }

    [Fact]
    public async Task A_file_is_listed_only_after_its_upload_is_finished_and_its_URLs_expire()
    {
        var player = NewPlayer();
        using var http = player.Api.Settings.CreateHttpClient();
        string upload = ResultOf(player.Data.StartUploadsAsync("Old.json")).Files.Single().Url;
        Assert.Equal(ApiErrorCode.EntityFileOperationPending, ErrorOf(player.Data.StartUploadsAsync("Old.json")));
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(player.Data.FinishUploadsAsync("Old.json")));
        Assert.Equal(HttpStatusCode.NotFound, (await http.GetAsync(upload)).StatusCode);
        Assert.Equal(HttpStatusCode.Created, (await http.PutAsync(upload, new StringContent("[1]"))).StatusCode);
        Assert.Empty(ResultOf(player.Data.ListFilesAsync()).Files);
        ResultOf(player.Data.FinishUploadsAsync("Old.json"));

        await http.PutAsync(ResultOf(player.Data.StartUploadsAsync("Old.json")).Files.Single().Url, new StringContent("[2]"));
        ResultOf(player.Data.AbortUploadsAsync("Old.json"));
        string download = ResultOf(player.Data.ListFilesAsync()).Files.Single().Url;
        Assert.Equal("[1]", await http.GetStringAsync(download));
        Now = Now.AddMinutes(6);
        Assert.Equal(HttpStatusCode.NotFound, (await http.GetAsync(download)).StatusCode);
        Assert.Equal(HttpStatusCode.NotFound, (await http.PutAsync(upload, new StringContent("no JSON"))).StatusCode);     // isn't read
    }
}
