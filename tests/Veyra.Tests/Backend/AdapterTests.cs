using Backend.Client;
using Larkspur.Events;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.Tests.Adapters;

public sealed class AdapterTests : PlayedGameTest
{
    static IServerInterface Server => ServerService.Server;

    static IUserDataInterface Data => Server.UserData;

    [Theory]
    [InlineData(UserDataStorageType.SmallAndFast, "SetObjects", "GetObjects")]
    [InlineData(UserDataStorageType.LargeAndModerate, "SetPlayerData", "GetPlayerData")]
    [InlineData(UserDataStorageType.LargeAndSlow, "StartUploads", null)]
    public void A_saved_value_is_loaded_unchanged_even_if_an_answer_is_lost(UserDataStorageType type, string save, string? load)
    {
        StartGame(new Player());
        var value = new JObject { ["when"] = "2030-01-01T00:00:00+02:00", ["who"] = "Zoë" };
        Network.LoseAnswer(save);
        Await(Data.SaveAsync("Note", value, type, "test"));
        Assert.False(Data.CheckDataCache(type, "Note", value.DeepClone()));

        Data.ClearDataCache();
        if (load != null) Network.Fail(load);
        Assert.Equal(value.ToString(), Await(Data.LoadAsync("Note", type)).ToString());
        Assert.Throws<KeyNotFoundException>(() => Await(Data.LoadAsync("Other", type)));
    }

    [Fact]
    public void A_failed_save_marks_all_data_as_unsaved()
    {
        StartGame(new Player());
        Await(Data.SaveAsync("Note", 1, UserDataStorageType.SmallAndFast, "test"));
        Network.Fail("SetPlayerData", ApiErrorCode.InternalServerError);
        Assert.Throws<BackendAPIException>(() => Await(Data.SaveAsync("Other", 2, UserDataStorageType.LargeAndModerate, "test")));
        Assert.True(Data.CheckDataCache(UserDataStorageType.SmallAndFast, "Note", 1));
    }

    [Fact]
    public void A_server_function_waits_for_a_running_save_and_hides_secrets_in_its_errors()
    {
        StartGame(new Player());
        var held = Network.Hold("SetPlayerData");
        Network.Fail("RedeemReceipt");
        Data.SaveAsync("Note", 1, UserDataStorageType.LargeAndModerate, "test").Forget();
        var secrets = new Dictionary<string, object?> { ["receipt"] = "pretend:7", ["id"] = Device.Id };
        var call = Server.ServerScript.ExecuteFunctionAsync("Entity-RedeemReceipt", secrets);
        Step(5);
        Assert.DoesNotContain("RedeemReceipt", Network.Calls);

        held.Release();
        string message = Assert.Throws<BackendAPIException>(() => Await(call)).Message;
        Assert.Matches("400.+ServiceUnavailable(?s).*Function: RedeemReceipt\nParameters: ", message);
        Assert.DoesNotContain("pretend:7", message);
        Assert.DoesNotContain(Device.Id, message);
        Assert.Throws<InvalidOperationException>(() => Await(Server.ServerScript.ExecuteFunctionAsync("standard-GiftLife")));
    }

    [Fact]
    public void The_game_asks_for_the_server_time_again_after_the_computer_has_slept()
    {
        StartGame(new Player());
        ((BackendServerAdapter)Server).UpdateServerUTCTime();
        Step(1);
        Now += TimeSpan.FromHours(8);
        Network.Fail("GetTime");
        StepUntil(() => Math.Abs((Server.ServerTimeUTCNow - Now).TotalMinutes) < 1, seconds: 0.1f);
        Assert.Equal(3, Network.Calls.Count(call => call == "GetTime"));
    }

    [Fact]
    public void An_outage_is_reported_once_by_the_first_successful_login()
    {
        StartGame(new Player());
        List<(int, int)> told = [];
        EventManager.Listen<LoginFailedEvent>((_, outage) => told.Add((outage.attemptCount, outage.secondsSinceFirstAttempt)));
        void LogIn() => Await(Server.Authentication.LoginAnonymous("", forceReLogin: true));

        Network.Fail("Login", times: 3);
        for (int i = 0; i < 3; i++) Assert.Throws<BackendAPIException>(LogIn);
        Now += TimeSpan.FromSeconds(95);
        LogIn();
        LogIn();
        Assert.Equal([(3, 95)], told);
    }

    [Fact]
    public void Data_changes_are_reported_to_the_server_only_if_the_settings_say_so()
    {
        StartGame(new Player());
        int Reports(int value)
        {
            Network.Calls.Clear();
            Data.UpdateDataCache(UserDataStorageType.SmallAndFast, "Note", new JObject { ["value"] = value }, "test", true);
            return Network.Calls.Count(call => call == "WriteEvents");
        }
        Assert.Equal((0, 0), (Reports(1), Reports(2)));
        VeyraServerSettings.Settings.BackendLoggingSettings.DataUploadDevOnly = false;
        Assert.Equal((0, 1), (Reports(2), Reports(3)));
    }

    [Theory]
    [InlineData(new[] { 500, 300, 100 }, new[] { 500, 300, 0 }), InlineData(new[] { 700, 200, 50 }, new[] { 700, 100 })]
    public void A_long_report_of_data_changes_is_truncated(int[] lengths, int[] kept)
    {
        var lines = BackendUserDataAdapter.Shortened(new(lengths.Select(length => new string('x', length))));
        Assert.Equal(kept, lines.Select(line => ((string)line!).Count('x')));
    }
}
