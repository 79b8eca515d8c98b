using static Backend.Tests.Player;

namespace Backend.Tests.Functions;

public sealed class MailTests : ServerTest
{
    internal static string Letters(Player player) => string.Join(", ", player.Mail.Select(letter =>
        $"{((int)letter["Type"]! == 1 ? "gift" : "request")} of {letter["Data"]!["GifterId"]}"));

    (Player, Player) TwoFriends()
    {
        Server.Options = Server.Options with { Neighbours = false };
        var (one, other) = (NewPlayer(), NewPlayer());
        one.Befriend(other);
        return (one, other);
    }

    [Fact]
    public void A_friend_code_makes_both_players_friends_and_strangers_are_refused()
    {
        var (ada, bea) = TwoFriends();
        var stranger = NewPlayer();
        ada.Save("CoreData", new { FirstName = "Ada" });
        ResultOf(bea.Api.SetDisplayNameAsync("Queen B"));
        Assert.Equal("Ada", ResultOf(bea.Api.AddFriendAsync($" {ada.Login.Account.FriendCode.ToLowerInvariant()}")).DisplayName);
        Assert.Equal([new(bea.Id, "Queen B")], ResultOf(ada.Api.GetFriendsAsync()).Friends);
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(ada.Api.AddFriendAsync(ada.Login.Account.FriendCode)));
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(ada.Api.AddFriendAsync("' OR 1=1")));

        string[] functions = ["GiftLife", "RequestGift", "AcceptGift", "GetUserCustomisationData"];
        foreach (string id in (string[])[ada.Id, "ines"])
            Assert.All(functions, function => Assert.Equal("NotFriends", stranger.Refusal(function, new { friendId = id, userId = id })));
    }

    [Fact]
    public void A_requested_life_can_be_sent_once_a_day_and_accepted_only_once()
    {
        var (ada, bea) = TwoFriends();
        var asked = ada.Run("RequestGift", new { friendId = bea.Id })["giftedLives"]!["requestedTimestamps"]!;
        Assert.Equal((new DateTimeOffset(Now).ToUnixTimeSeconds(), $"request of {ada.Id}"), ((long)asked[bea.Id]!, Letters(bea)));
        bea.Run("GiftLife", new { friendId = ada.Id });
        Assert.Equal(($"gift of {bea.Id}", ""), (Letters(ada), Letters(bea)));

        ada.Run("AcceptGift", new { friendId = bea.Id });
        bea.Run("GiftLife", new { friendId = ada.Id });
        Assert.Equal("NoGift", ada.Refusal("AcceptGift", new { friendId = bea.Id }));
        for (int day = 0; day < 2; day++)
        {
            Now = Now.AddDays(1);
            bea.Run("GiftLife", new { friendId = ada.Id });
        }
        Assert.Equal($"gift of {bea.Id}", Letters(ada));
        Now = Now.AddDays(3);
        Assert.Equal("", Letters(ada));
    }

    [Fact]
    public void A_gifted_life_replaces_the_last_one_to_recharge_and_waits_while_none_is_missing()
    {
        var player = NewPlayer();
        long soon = new DateTimeOffset(Now).ToUnixTimeSeconds() + 600;
        Assert.StartsWith("gift of ines", Letters(player));
        JObject Accept(params long[] rechargeTimes) =>
            player.Run("AcceptGift", new { friendId = "ines", LivesData = new { extraLives = 0, rechargeTimes } });

        Accept(soon - 900);
        Assert.StartsWith("gift of ines", Letters(player));
        Assert.Equal([soon], Accept(soon, soon + 1500)["coreData"]!["Lives"]!["rechargeTimes"]!.Values<long>());
        Assert.DoesNotContain("gift", Letters(player));
    }

    [Fact]
    public void Neighbours_write_once_a_day_in_turn_and_reply_after_a_delay()
    {
        var player = NewPlayer();
        Assert.Contains(new("ines", "Ines (story)", "ines"), ResultOf(player.Api.GetFriendsAsync()).Friends);
        Assert.Equal("gift of ines, request of joon", Letters(player));
        player.Run("AcceptGift", new { friendId = "ines" });
        player.Run("GiftLife", new { friendId = "joon" });
        player.Run("RequestGift", new { friendId = "samira" });
        Assert.Equal("", Letters(player));
        Now = Now.AddMinutes(10);
        Assert.Equal("gift of samira", Letters(player));
        Now = Now.AddHours(12);
        Assert.Equal("gift of samira, gift of joon, request of kit", Letters(player));
    }

    [Fact]
    public void A_letter_pays_once_and_only_the_reward_stored_on_the_server()
    {
        var player = NewPlayer();
        const string Reward = """{"Type": 0, "Id": "GM", "Amount": 5}""";
        Edit(ServerContent.GlobalMailFile, mail => ((JArray)mail).ReplaceAll(JArray.Parse($$"""
            [{ "GUID": "new", "Type": "Reward", "Expires": "2026-02-01", "Data": {{Reward}} },
             { "GUID": "old", "Type": 3, "Expires": "2026-01-01", "Data": {{Reward}} }]
            """).Children()));
        const string OwnLetter = $"INSERT INTO mail VALUES ('own', @Id, 3, NULL, '{Reward}', 0, 4000000000000)";
        Database.InTransaction(sql => sql.Run(OwnLetter, new { player.Id }));
        var other = NewPlayer();

        foreach (var (GUID, MailId) in ((string, string)[])[("new", ""), ("new", ""), ("old", ""), ("none", ""), ("", "own"), ("", "own")])
        {
            var args = new { notification = new { GUID, Type = 3, Data = new { MailId, Id = "GM", Amount = 999 } } };
            other.Run("ClearNotification", args);
            player.Run("ClearNotification", args);
        }
        Assert.Equal((30, 25), (player.Credits, other.Credits));
        Assert.Equal(["new"], player.LoadData("Notifications.json")["clearedGlobalNotifications"]!.Values<string>());
    }

    [Fact]
    public void A_visit_reveals_a_friends_room_and_appearance_but_no_private_data()
    {
        var (ada, bea) = TwoFriends();
        Assert.Equal("{}", ada.Run("GetUserCustomisationData", new { userId = bea.Id })["playerSkin"]!.ToText());
        bea.SaveData("Customisation", new { HomeItems = new { a = 1 } });
        bea.SaveData("Narrative", new { StoryChapter = 2 });
        bea.SaveData("GenericData.json", new { StringSaveData = new { CharSkinData_PlayerCharModel = """{"b":2}""", Secret = "mine" } });
        Assert.Equal(
            """{"customisation":{"HomeItems":{"a":1}},"playerSkin":{"b":2},"appVersion":"2.6.1","roomID":0,"""
                + """
                "fullHubWorldUnlocked":true,"match3Level":1,"storyChapter":2}
                """,
            ada.Run("GetUserCustomisationData", new { userId = bea.Id }).ToText());
    }

    [Fact]
    public void A_visited_neighbour_has_a_furnished_room()
    {
        var visit = PlayerAt(10, chapter: 1).Run("GetUserCustomisationData", new { userId = "ines" });
        Assert.Equal((22, 1, "2.6.1"), ((int)visit["match3Level"]!, (int)visit["storyChapter"]!, (string?)visit["appVersion"]));
        Assert.Equal(15, visit["customisation"]!["Home02Items"]!.Count());
        Assert.NotEmpty(visit["playerSkin"]!["SkinDetailsDictForCurrentRig"]!);
    }
}
