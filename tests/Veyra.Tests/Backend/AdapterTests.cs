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
    public void A_value_comes_back_as_it_was_saved_although_an_answer_breaks_off(UserDataStorageType type, string save, string? load)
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
    public void After_a_refused_save_nothing_counts_as_saved()
    {
        StartGame(new Player());
        Await(Data.SaveAsync("Note", 1, UserDataStorageType.SmallAndFast, "test"));
        Network.Fail("SetPlayerData", ApiErrorCode.InternalServerError);
        Assert.Throws<BackendAPIException>(() => Await(Data.SaveAsync("Other", 2, UserDataStorageType.LargeAndModerate, "test")));
        Assert.True(Data.CheckDataCache(UserDataStorageType.SmallAndFast, "Note", 1));
    }

    [Fact]
    public void A_function_waits_for_a_save_that_is_under_way_and_keeps_secrets_out_of_its_error()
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
    public void The_time_of_a_hosted_server_is_asked_for_again_when_the_computer_has_slept()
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
    public void An_outage_is_told_once_at_the_first_login_after_it()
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
    public void A_change_is_reported_only_where_the_settings_ask_for_it()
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
    public void A_long_report_is_cut(int[] lengths, int[] kept)
    {
        var lines = BackendUserDataAdapter.Shortened(new(lengths.Select(length => new string('x', length))));
        Assert.Equal(kept, lines.Select(line => ((string)line!).Count('x')));
    }
}
