using Backend.Client;
using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.Tests.Story;
using Veyra.UI;

namespace Veyra.Tests.WholeGame;

/// <summary>
/// Compares all that a player has before and after one action: at home, and after a restart. Only what the table names may differ.
/// </summary>
public sealed class BelongingsTests : StageTest
{
    const string Seat = "ENV_APT01_V01_Couch", Daydream = "ENV_APT01_V02_Couch";

    static readonly Player settled = new()
    {
        Level = 24, Chapter = 2, TasksDone = 1, Stars = 5, Coins = 1000, Credits = 100, Reputation = 40,
        Furnished = 2, Items = new() { [Seat] = 1, [Daydream] = 1 },
    };

    static readonly Dictionary<string, Row> table = new()
    {
        ["visit a friend"] = new(settled, _ => VisitAFriend()),
        ["wear a costume for a scene"] =
            new(settled with { Chapter = 4 }, test => test.WearACostume(), "coins", "reputation", "stars"),
        ["go back to an owned sofa"] = new(settled, _ => ChangeTheSofa(), "Couch"),
        ["pay after a flag, and close the window"] =
            new(settled, test => test.PayForAnAnswer(), "EvFlag_c2_afraid", "credits", "relationship_Character_04", "stars"),
        ["take a prize after a failed claim"] = new(settled, _ => TakeAPrize(), "coins"),
    };

    /// <param name="Changes">What differs afterwards, in alphabetical order with capitals first.</param>
    sealed record Row(Player Player, Action<BelongingsTests> Do, params string[] Changes);

    public static TheoryData<string> Doings => [.. table.Keys];

    static EnvironmentService Rooms => Service.Get<EnvironmentService>();

    [Theory]
    [MemberData(nameof(Doings))]
    public void An_action_changes_only_the_expected_belongings_and_they_survive_a_restart(string doing)
    {
        var row = table[doing];
        ComeHome(row.Player);
        var before = LookAround();
        row.Do(this);
        DismissGreetings();
        var after = LookAround();
        Assert.Equal(row.Changes, Compare(before, after).Select(change => change.Thing));

        RestartGame();
        DismissGreetings();
        Assert.Empty(Compare(after, LookAround()));
    }

    static IEnumerable<(string Thing, string? Was, string? Is)> Compare(
        Dictionary<string, string> before, Dictionary<string, string> now) =>
        before.Keys.Union(now.Keys).Order(StringComparer.Ordinal)
            .Select(thing => (Thing: thing, Was: before.GetValueOrDefault(thing), Is: now.GetValueOrDefault(thing)))
            .Where(change => change.Was != change.Is);

    /// <summary>Purse, items, look, flags, trust, and the furniture in the attic, by name.</summary>
    static Dictionary<string, string> LookAround()
    {
        var (purse, look) = (User.Currency, Rooms.CurrentEnvironmentScene!.Character!.CharacterSkinsSaveData);
        Dictionary<string, string> all = new()
        {
            ["coins"] = $"{purse.Coins}", ["credits"] = $"{purse.CoinTokens}", ["stars"] = $"{purse.Stars}",
            ["reputation"] = $"{purse.Reputation}", ["hearts"] = $"{User.CoreData.Lives.CurrentLives}",
            ["figure"] = look.CharacterRigTypeID,
        };
        foreach (var item in User.Inventory!.Items) all[item.ItemId] = $"{item.Count}";
        foreach (string part in CharacterCustomisationConsts.AllSlotCategoryIds)
            all[part] = $"{look.GetSkinNameForPart(part)} {look.GetPartColour(part)}";
        foreach (var (flag, isSet) in User.GenericData.BoolSaveData)
            if (isSet) all[flag] = "set";
        foreach (var (count, value) in User.GenericData.IntSaveData) all[count] = $"{value}";

        Await(Rooms.ShowHomeEnvironmentAsync(showLoading: false));
        var attic = ((Customised_EnvironmentScene)Rooms.CurrentEnvironmentScene!).Room;
        foreach (var place in Service.Get<HubDecorationService>().Rooms[0].places)
            all[place.place] = attic.GetShownItem(place.category)?.itemId ?? "";
        Await(Rooms.ShowHubWorldEnvironmentAsync());
        return all;
    }

    static void VisitAFriend()
    {
        Click("Post");
        Pass(2);
        ClickOn(Panels.GetPanel(UIPanelIds.Mailbox).GetComponentsInChildren<Button>().Find(button => button.Name == "Visit")!);
        Pass(3);
        Click("Go home");
        Pass(3);
        Press(Key.Escape);
    }

    void WearACostume()
    {
        OpenTask("Porters Only");
        Choose = offered => offered[^1];
        ReadUntil("I've already forgotten you're there");
        Click("Skip");
        Settle();
        Click("Yes");
        StepUntil(() => GameFSM.FSM.IsInState("HubWorld"), seconds: Blink);
    }

    static void ChangeTheSofa()
    {
        Click("Decorate");
        Pass(3);
        ClickOn(Panels.GetPanel<PNL_EnvironmentDecorations>().GetActiveDecorationNodes().Single(pin => pin.Place.place == "Couch"));
        Pass(2);
        Click("Veranda Daydream");
        Pass(1);
        Click("Keep it");
        Pass(2);
        Press(Key.Escape);
    }

    void PayForAnAnswer()
    {
        OpenTask("Lemon Leaves First");
        ReadUntil("I could try that face again");
        Choose = offered => offered.Single(answer => answer.GetComponentInParent<NarrativeDialogueChoicePremiumButton>() != null);
        ReadUntil("Where do I look?");
        RestartGame();
    }

    static void TakeAPrize()
    {
        OnServer(User.UserData.UserMasterId, call => call.Core["SPPts"] = 5);
        Await(Service.Get<ServerService>().ReFetchAllUserData());
        Network.Fail("ClaimEventRewards", ApiErrorCode.InvalidRequest);
        for (int claims = 0; claims < 2; claims++)
        {
            Click("Court term");
            Pass(3);
            Click("Take it");
            Pass(2);
            DismissGreetings();
        }
    }

    static void OpenTask(string title)
    {
        Click("Story");
        Pass(2);
        Click(title);
        AwaitScene();
    }
}
