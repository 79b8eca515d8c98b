using System.Net;
using static Backend.Tests.Player;

namespace Backend.Tests;

/// <summary>Logins, tokens and what a game asks for at its start.</summary>
public sealed class AccountTests : ServerTest
{
    const string Social = "a token of the social network, long enough";

    ClientAPI Stranger() => new(new(Transport, "2.6.1"));

    [Fact]
    public void The_first_login_creates_the_account_and_later_logins_find_it()
    {
        var player = NewPlayer();
        Assert.True(player.Login.NewlyCreated);
        Assert.Equal((200, 20, 0), (player.Coins, player.Credits, player.Stars));
        Assert.Equal("""{"SaveVersion":3,"Match3Level":1,"ELevel":1,"ObjVer":0}""", player.Core.ToText());
        player.WinNext();

        var again = new Player(Transport, player.Secret);
        again.Run("NewUserSetup");
        Assert.Equal((player.Id, false, 250), (again.Id, again.Login.NewlyCreated, again.Coins));
    }

    [Fact]
    public void Login_secrets_and_tokens_are_never_stored_or_printed_in_plain_text()
    {
        var player = NewPlayer();
        string token = player.Login.EntityToken.Token;
        var stored = Database.InTransaction(sql => sql.Rows<string>("SELECT hash FROM logins UNION SELECT hash FROM tokens"));
        Assert.DoesNotContain(stored, hash => hash.Contains(player.Secret) || hash == token);
        Assert.DoesNotContain(token, player.Login.ToString());
    }

    [Fact]
    public void Unknown_logins_short_secrets_and_missing_or_expired_tokens_are_rejected()
    {
        Assert.Equal(ApiErrorCode.AccountNotFound, ErrorOf(Stranger().LoginAsync(LoginKind.Social, Social, createAccount: false)));
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(Stranger().LoginAsync(LoginKind.Device, "short", createAccount: true)));
        Assert.Equal(ApiErrorCode.NotLoggedIn, ErrorOf(Stranger().GetInventoryAsync()));

        var player = NewPlayer();
        Now = player.Login.EntityToken.Expiration.AddHours(23);
        Assert.Null(ErrorOf(player.Data.GetObjectsAsync()));
        Now = Now.AddHours(2);
        Assert.Equal(ApiErrorCode.NotLoggedIn, ErrorOf(player.Data.GetObjectsAsync()));
        ResultOf(player.Api.LoginAsync(LoginKind.Device, player.Secret, createAccount: false));
        Assert.Null(ErrorOf(player.Data.GetObjectsAsync()));
    }

    [Fact]
    public void A_linked_login_opens_the_account_until_it_is_unlinked()
    {
        var (player, other) = (NewPlayer(), NewPlayer());
        ResultOf(player.Api.LinkAsync(LoginKind.Social, Social, "me"));
        ResultOf(player.Api.LinkAsync(LoginKind.Social, Social, "me"));
        Assert.Equal(ApiErrorCode.AccountAlreadyLinked, ErrorOf(other.Api.LinkAsync(LoginKind.Social, Social)));
        Assert.Equal(ApiErrorCode.AccountAlreadyLinked, ErrorOf(player.Api.LinkAsync(LoginKind.Social, Social + " too")));
        var account = ResultOf(Stranger().LoginAsync(LoginKind.Social, Social, createAccount: false)).Account;
        Assert.Equal((player.Id, "me", null), (account.PlayerId, account.SocialId, account.AppleId));

        ResultOf(player.Api.UnlinkAsync(LoginKind.Social));
        Assert.Equal(ApiErrorCode.AccountNotFound, ErrorOf(Stranger().LoginAsync(LoginKind.Social, Social, createAccount: false)));
        Assert.Null(ResultOf(player.Api.GetAccountAsync()).SocialId);
    }

    [Fact]
    public void A_deleted_account_leaves_nothing_but_its_receipts()
    {
        Server.Options = Server.Options with { Neighbours = false };
        var (player, friend) = (PlayerAt(LastLevel + 1), NewPlayer());
        player.Befriend(friend);
        player.Run("GiftLife", new { friendId = friend.Id });
        player.Run("JoinCompetition");
        player.Run("RedeemReceipt", new { productId = "vx_bundle_graduate", receipt = "pretend:1" });
        ResultOf(player.Api.UnlinkAsync(LoginKind.Device));
        player.Run("DeleteCurrentPlayerAccount");

        Assert.Equal(ApiErrorCode.NotLoggedIn, ErrorOf(player.Api.GetInventoryAsync()));
        Assert.All(["friends", "mail", "entrants", "items", "requests"], table => Assert.Equal(0, Count(table)));
        Assert.All(["players", "objects", "tokens", "receipts WHERE player IS NULL"], rows => Assert.Equal(1, Count(rows)));
        Assert.Equal("InvalidReceipt", friend.Refusal("RedeemReceipt", new { productId = "vx_bundle_graduate", receipt = "pretend:1" }));
    }

    [Fact]
    public void The_server_sends_only_data_that_the_game_has_not_cached()
    {
        var player = NewPlayer();
        var keys = new JObject { ["1_ServerSettings"] = 0, ["1_GlobalNotifications"] = 0, ["promo-codes"] = 0 };
        var first = player.Run("LoadCachedData", new { catalogHash = 0, keys });
        var titleData = (JObject)first["titleData"]!;
        Assert.Equal(["1_ServerSettings", "1_GlobalNotifications"], KeysOf(titleData));
        var events = titleData["1_ServerSettings"]!["data"]!["progressionEventSettings"]!["progressionEvents"]!;
        Assert.Contains(events, one => (string?)one["ClassName"] == "SeasonPassEvent");

        foreach (var (key, sent) in titleData) keys[key] = sent!["cacheHash"];
        Edit(ServerContent.SettingsFile, settings => settings["maxChapter"] = 6);
        var second = player.Run("LoadCachedData", new { catalogHash = first["catalog"]!["cacheHash"], keys });
        Assert.Null(second["catalog"]);
        Assert.Equal(["1_ServerSettings"], KeysOf((JObject)second["titleData"]!));
    }

    [Fact]
    public void Only_developers_can_call_debug_functions_or_shift_the_clock()
    {
        var (player, developer) = (NewPlayer(), NewPlayer());
        Server.Options = Server.Options with { Developers = [developer.Id] };
        string[] debug = ["FlagUserAsDev", "DebugClearSaveData", "DebugRemoveCurrency", "CompetitionModeAddBot", "CompetitionModeEndEvent"];
        Assert.All(debug, function => Assert.Equal("NotAllowed", player.Refusal(function)));
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(player.Api.AddCurrencyAsync("GM", 5)));
        foreach (var one in (Player[])[player, developer])
        {
            one.Run("ClaimStoreDailyReward", new { watchedAd = false });
            one.Run("ClaimStoreDailyReward", new { watchedAd = false, overrideExtraHours = 24 });
        }
        Assert.Equal((22, 24), (player.Credits, developer.Credits));

        developer.Run("FlagUserAsDev");
        developer.Run("DebugRemoveCurrency", new { currencyCode = "GM", amount = 999 });
        Assert.Equal(0, developer.Credits);
        developer.Run("DebugClearSaveData");
        Assert.Equal((20, 1), (developer.Credits, ResultOf(developer.Api.GetStatisticsAsync("isDev")).Statistics.Single().Value));
        Assert.Empty(ResultOf(player.Api.GetStatisticsAsync()).Statistics);

        Edit(ServerContent.SettingsFile, settings => settings["debugToolsEnabled"] = true);
        Assert.Null(player.Refusal("FlagUserAsDev"));
        Server.Options = Server.Options with { DebugToolsMakeDevelopers = false };
        Assert.Equal("NotAllowed", player.Refusal("FlagUserAsDev"));
    }

    [Fact]
    public void Only_developers_are_compensated_for_migrating_an_old_save()
    {
        var player = PlayerAt(1, core: new { SaveVersion = 2 });
        player.Run("MigrateDataV2");
        Assert.Equal(20, player.Credits);
        AsDeveloper(() => Assert.Equal(20, (int)player.Run("MigrateDataV2")["notificationData"]!["migrationData"]!["GrantedCredits"]!));
        Assert.Equal((40, 3), (player.Credits, (int)player.Core["SaveVersion"]!));
        Assert.Equal(JTokenType.Null, player.Run("MigrateDataV2Claimed")["notificationData"]!["migrationData"]!.Type);
    }

    [Theory]
    [InlineData("GetTime", "not JSON"), InlineData("GetTime", "[]"), InlineData("GetTime", "{}"), InlineData("Drop", "ARGS{}")]
    [InlineData("GetTitleData", """ARGS{"keys": "Versions"}"""), InlineData("SetDisplayName", """ARGS{"displayName": "a\u0000b"}""")]
    [InlineData("SetPlayerData", """ARGS{"data": {"Good": "1", "Bad": "{"}}""")]
    [InlineData("SetPlayerData", """ARGS{"data": {"Good": "1", "Bad": "[undefined]"}}""")]
    [InlineData("SetObjects", """ARGS{"objects": {"Good": {}, "Bad": {'a': 1}}}""")]
    [InlineData("SetObjects", """ARGS{"objects": {"Bad": [NaN, /* 1 */ 2,]}}""")]
    [InlineData("SetObjects", """ARGS{"objects": {"CoreData": 5}}""")]
    [InlineData("SetObjects", """ARGS{"objects": {"Good": {}, "Bad": {"ObjVer": 9223372036854775807}}}""")]
    [InlineData("GetContentUrl", """ARGS{"key": "../promo-codes.json"}""")]
    [InlineData("ConsumeItem", """ARGS{"itemInstanceId": "a", "count": -1}""")]
    public void A_malformed_request_is_rejected_and_changes_nothing(string operation, string body)
    {
        string token = NewPlayer().Login.EntityToken.Token;
        if (body.StartsWith("ARGS", StringComparison.Ordinal)) body = $$"""{"requestId": "1", "appVersion": "1", "args": {{body[4..]}}}""";
        var answer = Server.Handle(operation, token, body);
        Assert.Equal((400, "InvalidRequest"), (answer.HttpCode, (string?)Wire.Parse(answer.Json)["error"]!["name"]));
        Assert.Equal(1, Count("objects"));
    }

    [Fact]
    public async Task A_hosted_server_limits_calls_files_and_new_accounts()
    {
        Server.Options = Server.Options with { LimitsRates = true };
        var players = Enumerable.Range(0, 20).Select(_ => NewPlayer()).ToList();
        Assert.Equal(ApiErrorCode.APIClientRequestRateLimitExceeded, ErrorOf(Stranger().LoginAsync(LoginKind.Social, Social, true)));
        using var http = players[0].Api.Settings.CreateHttpClient();
        string file = ResultOf(players[0].Data.StartUploadsAsync("a")).Files[0].Url;
        for (int call = 0; call < 598; call++) ResultOf(players[0].Api.GetTimeAsync());
        Assert.Equal(HttpStatusCode.Created, (await http.PutAsync(file, new StringContent("1"))).StatusCode);
        Assert.Equal(ApiErrorCode.APIClientRequestRateLimitExceeded, ErrorOf(players[0].Api.GetTimeAsync()));
        Assert.Equal(HttpStatusCode.TooManyRequests, (await http.PutAsync(file, new StringContent("isn't read"))).StatusCode);
        string answer = Server.Handle("GetTime", players[0].Login.EntityToken.Token, "isn't read").Json;
        Assert.Equal((int)ApiErrorCode.APIClientRequestRateLimitExceeded, (int)Wire.Parse(answer)["error"]!["code"]!);
        Assert.Null(ErrorOf(players[1].Api.GetTimeAsync()));

        Now = Now.AddHours(1);
        Assert.Null(ErrorOf(players[0].Api.GetTimeAsync()));
        Assert.Null(ErrorOf(Stranger().LoginAsync(LoginKind.Social, Social, true)));
    }

    /// <summary>Otherwise, anyone making up tokens could keep the server busy with many at a time, or a player waiting.</summary>
    [Theory]
    [InlineData("SetPlayerData", "no JSON", ApiErrorCode.NotLoggedIn)]
    [InlineData("Login",
        """{"appVersion": "", "args": {"kind": "device", "secret": "0123456789abcdef0123456789abcdef", "createAccount": false}}""",
        ApiErrorCode.InvalidRequest)]
    public void Long_requests_without_a_valid_token_are_rejected_unread(string operation, string body, ApiErrorCode error)
    {
        var player = NewPlayer();
        string answer = Server.Handle(operation, player.Id, body + new string(' ', 100_000)).Json;
        Assert.Equal((int)error, (int)Wire.Parse(answer)["error"]!["code"]!);
        Assert.NotEqual(Server.CallerOf(player.Login.EntityToken.Token), Server.CallerOf(player.Id));
    }

    /// <summary>Each login stores a token, and each complaint adds a line to the operator's log.</summary>
    [Fact]
    public void A_client_cannot_fill_a_hosted_servers_disk_with_tokens_or_log_lines()
    {
        Server.Options = Server.Options with { LimitsRates = true };
        var player = NewPlayer();
        var logins = Enumerable.Range(0, 70).Select(_ => ErrorOf(Stranger().LoginAsync(LoginKind.Device, player.Secret, false))).ToList();
        Assert.Equal(59, logins.Count(error => error == null));
        Assert.Equal(10, Count("tokens"));
        Now = Now.AddMinutes(1);
        ResultOf(player.Api.LoginAsync(LoginKind.Device, player.Secret, createAccount: false));

        var rewards = Enumerable.Range(0, 1000).Select(number => new { Type = 1, Id = $"false-{number}", Amount = 1 });
        player.Run("ClaimProgressionRewards", new { rewards });
        Assert.InRange(Warnings.Sum(line => line.Length), 1, 5000);
    }

    [Fact]
    public void The_server_keeps_only_the_newest_analytics_events()
    {
        var player = NewPlayer();
        var events = new EventsAPI(player.Api.Settings, player.Api.Context);
        for (int call = 0; call < 51; call++)
            ResultOf(events.WriteEventsAsync([.. Enumerable.Repeat(new EventContents("custom.veyra", $"Call{call}", new { call }), 200)]));
        Assert.Equal((10_000, 0), (Count("events"), Count("events WHERE name = 'custom.veyra.Call0'")));
    }
}
