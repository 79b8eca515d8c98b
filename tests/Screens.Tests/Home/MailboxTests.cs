using Backend.Client;
using Backend.Tests;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests.Home;

public sealed class MailboxTests : HomeTest
{
    static EnvironmentScene Room => Service.Get<EnvironmentService>().CurrentEnvironmentScene!;

    /// <summary>The old room stays until the cover has come, and the new one is there before it goes.</summary>
    static void AssertRoomsChangeUnseen(Action leave, PanelID arrival)
    {
        var (cover, left) = (Service.Get<ILoadingTransitionService>(), Room);
        leave();
        Assert.True(cover.IsCovering && left != null);
        StepUntil(() => !cover.IsCovering, seconds: LongFrame);
        Assert.True(left == null && Room.Character != null && Panels.PanelIsActive(arrival));
        Rest();
    }

    static void Send(params string[] rewards)
    {
        OnServer(User.UserData.UserMasterId, call =>
        {
            for (int i = 0; i < rewards.Length; i++)
                call.Sql.Run("INSERT INTO mail VALUES (@id, @PlayerId, 3, NULL, @reward, @i, @end)",
                    new { id = $"mail{i}", call.PlayerId, reward = rewards[i], i, end = DateTimeOffset.MaxValue.ToUnixTimeMilliseconds() });
        });
        Await(User.DownloadNotifications());
    }

    [Fact]
    public void A_letter_shows_the_reward_it_contains()
    {
        ComeHome(Settled);
        Send("""{"Type":"Item","Id":"booster_bomb_60_min","Amount":1}""", """{"Type":"Item","Id":"vx_bundle_3heels","Amount":1}""",
            """{"Type":"Item","Id":"vx_gift_coins_100","Amount":1}""", """{"Type":"Item","Id":"vx_evening_off","Amount":1}""",
            """{"Type":"CharacterStyle","Id":"StylItm-ClothingTop-F-top-14","Amount":1}""");
        Open("Menu/Mailbox", UIPanelIds.Mailbox);
        Snap("letters-of-all-kinds");
        var stamps = Scenes.FindAll<UI_Notification>().Where(letter => letter.IsActiveAndEnabled)
            .Select(letter => letter.Transform.Find("Opening/Envelope/Stamp")!).ToList();
        Assert.Equal(["60 min", "x 3", "x 100", "", ""],
            stamps.Select(stamp => stamp.Find("Amount")!.Object.GetComponent<Label>()!.Text));
        Assert.Equal(5, stamps.Select(stamp => stamp.Find("Gift")!.Object.GetComponent<Image>()!.Sprite).Distinct().Count());
        Assert.DoesNotContain(ContentCatalogue.Load<Sprite>("art/ui/gift"),
            stamps.Select(stamp => stamp.Find("Gift")!.Object.GetComponent<Image>()!.Sprite));
    }

    [Fact]
    public void A_letter_whose_claim_failed_stays_in_the_mailbox_and_pays_once()
    {
        ComeHome(Settled);
        Send("""{"Type":"Currency","Id":"CN","Amount":100}""");
        Open("Menu/Mailbox", UIPanelIds.Mailbox);
        Snap("letters");
        Network.Fail("ClearNotification", ApiErrorCode.InvalidRequest);
        ClickObject("Envelope/First");
        WaitFor("This letter is stuck. It will keep: try again in a moment.");
        Escape();
        ClickObject("Envelope/First");
        ClickObject("Envelope/First");
        WaitFor("No post. Only the cat.");
        Assert.Equal(300, Await(User.FetchInventory()).VirtualCurrency["CN"]);
    }

    [Fact]
    public void A_gifted_heart_waits_while_hearts_are_full_and_a_visit_ends_in_the_players_own_room()
    {
        ComeHome(Settled);
        string ownRoom = Room.Name;
        Network.IsDown = true;
        Open("Menu/Mailbox", UIPanelIds.Mailbox);
        WaitFor("Your friends can't be reached just now.");
        Network.IsDown = false;
        ClickObject("Retry");
        WaitFor("Sent you a heart");
        ClickObject("Holes/Take");
        WaitFor("You have all 5 hearts. This one will keep.");
        Pass(3);
        User.CoreData.Lives.ConsumeLife();
        Await(User.SaveCoreDataAsync("a lost level"));
        ClickObject("Holes/Take");
        WaitFor(() => Hearts == 5 && Seek("Holes/Take") is null);
        ClickObject("Holes/Send");
        WaitFor("Sent");

        Network.Fail("GetUserCustomisationData", ApiErrorCode.InvalidRequest);
        ClickObject("Holes/Visit");
        WaitFor("Nobody is at home. Try again later.");
        Escape();
        AssertRoomsChangeUnseen(() => ClickObject("Holes/Visit"), UIPanelIds.VisitFriend);
        Snap("visit");
        Assert.Equal(("Kit (story)", "Male"), (Read("Host/Name"), Room.Character!.CharacterRigTypeId));
        AssertRoomsChangeUnseen(() => Press(Key.Escape), UIPanelIds.Mailbox);
        Escape();
        AssertAtHome();
        Assert.Equal((ownRoom, "Female"), (Room.Name, Room.Character!.CharacterRigTypeId));
    }

    [Fact]
    public void A_friend_is_added_by_code_and_tags_in_their_name_are_shown_as_text()
    {
        ComeHome(Settled);
        ServerConnection.Embedded.Options = ServerConnection.Embedded.Options with { Neighbours = false, ServesOneDevice = false };
        var other = new ClientAPI(ServerConnection.Settings);
        string code = Await(other.LoginAsync(LoginKind.Device, "the secret of another device, long enough", createAccount: true))
            .Result!.Account.FriendCode;
        Assert.Null(Await(other.SetDisplayNameAsync("<b>Bo</b>")).Error);
        Open("Menu/Mailbox", UIPanelIds.Mailbox);
        Open("Invite/Button", UIPopupIds.InviteFriend);
        Type("Other/Line", code[..^1]);
        ClickObject("Add");
        WaitFor("Nobody else has this code. A typo, perhaps?");
        Find("Other/Line").GetComponent<InputField>()!.Value = code;
        ClickObject("Add");
        WaitFor("<b>Bo</b>");
        Assert.False(Texts("<b>Bo</b>").Single().HasTags);
    }

    [Fact]
    public void A_slow_mailbox_does_not_open_over_the_store()
    {
        ComeHome(Settled);
        var slow = Network.Hold(UnreliableTransport.AnyCall);
        User.DownloadNotifications(ignoreFailure: true).Forget();
        ClickObject("Menu/Mailbox");
        Pass(3);
        Open("Menu/Store", UIPanelIds.Store);
        slow.Release();
        Pass(1);
        Assert.False(Panels.PanelIsActive(UIPanelIds.Mailbox));
        Escape();
        AssertAtHome();
    }

    [Fact]
    public void The_invite_card_can_be_reopened_during_a_request_and_still_shows_code_and_result()
    {
        ComeHome(Settled);
        Open("Menu/Mailbox", UIPanelIds.Mailbox);
        Open("Invite/Button", UIPopupIds.InviteFriend);
        Type("Other/Line", "nobody");
        var slow = Network.HoldAnswer("AddFriend");
        ClickObject("Add");
        Escape();
        if (!Panels.PanelIsActive(UIPopupIds.InviteFriend)) Open("Invite/Button", UIPopupIds.InviteFriend);
        Assert.Empty(Texts("…"));
        slow.Release();
        WaitFor("Nobody else has this code. A typo, perhaps?");
    }
}
