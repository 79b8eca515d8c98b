using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using Veyra.UI;

namespace Veyra.Tests.Story;

/// <summary>Leaves tasks in which something has a price, and comes back to them.</summary>
public sealed class ResumingTests : StageTest
{
    const string FirstLine = "Wednesday.", BeforeThePrice = "Somebody on the stairs has coughed", AfterThePrice = "Thirty cups";

    static readonly Player inChapterOne = new() { Level = 14, Chapter = 1, TasksDone = 1, Stars = 2 };

    static (int Stars, int Credits) Purse => (User.Currency.Stars, User.Currency.CoinTokens);

    static void OpenTask(string title = "Ink Can't Swim")
    {
        DismissGreetings();
        Click("Story");
        Pass(2);
        Click(title);
        AwaitScene();
        StepUntil(() => Line != "" || Panels.PanelIsActive(UIPanelIds.Phone), seconds: Blink);
    }

    static bool Says(Component thing, string words) => thing.GetComponentsInChildren<Label>().Exists(label => label.Text.Contains(words));

    [Fact]
    public void A_scene_interrupted_by_closing_the_game_restarts_free_of_charge()
    {
        StartGame(inChapterOne);
        OpenTask();
        ReadUntil("thirty people");

        RestartGame();
        OpenTask();
        Assert.StartsWith(FirstLine, Line);
        Assert.Equal((0, 20), Purse);
        Assert.Equal("", Troubles);
    }

    [Fact]
    public void A_paid_answer_is_charged_once_and_the_scene_resumes_after_it_when_the_game_reopens()
    {
        StartGame(inChapterOne);
        OpenTask();
        ReadUntil(BeforeThePrice);
        Network.LoseAnswer("PurchasePremiumChoice");
        Choose = offered => offered.Single(answer => Says(answer, "A round"));
        ReadUntil("It has a moustache");
        Assert.Equal(2, Network.Calls.Count(call => call == "PurchasePremiumChoice"));
        Assert.Equal((0, 10), Purse);

        RestartGame();
        Choose = offered => offered[^1];
        OpenTask();
        Assert.StartsWith(AfterThePrice, Line);
        ReadToTheEnd();
        StepUntil(() => GameFSM.FSM.IsInState("HubWorld"), seconds: Blink);
        Pass(2);

        RestartGame();
        Assert.Equal((0, 10), Purse);
        Assert.True(Service.Get<TaskSystemService>().HasCompletedTask("Task_1-2"));
        Assert.True(Controller.EventsController.GetEventStatus("c1_round"));
    }

    [Fact]
    public void A_refused_payment_for_an_answer_is_reported_and_the_answer_is_not_taken()
    {
        StartGame(inChapterOne);
        OpenTask();
        ReadUntil(BeforeThePrice);
        OnServer(User.UserData.UserMasterId, call => call.Inventory.SetBalance("GM", 0));
        Choose = offered => offered.Single(answer => Says(answer, "A round"));
        ReadUntil(() => Texts("This payment didn't go through. Nothing is lost.").Any());
        Snap("refused");
        Press(Key.Escape);
        Pass(1);
        Assert.NotEmpty(Offered);
        Await(User.SaveNarrativeDataAsync("Whatever comes next"));

        RestartGame();
        OpenTask();
        Assert.StartsWith(FirstLine, Line);
    }

    [Fact]
    public void A_paid_phone_reply_is_charged_once_and_not_asked_for_again_after_a_restart()
    {
        StartGame(new() { Level = 8, TasksDone = 3, Stars = 2 });
        OpenTask("Fourteen Past Two");
        Network.LoseAnswer("PurchasePremiumChoice");
        Choose = offered => offered[^1];
        ReadUntil(() => Texts("she says she's never been").Any());
        Assert.Equal((0, 10), Purse);

        RestartGame();
        OpenTask("Fourteen Past Two");
        Assert.True(Controller.Transform.Find("Stage/Night")!.Object.ActiveSelf);
        ReadUntil(() => Offered.Count > 0 || Texts("she also says the trams are overrated").Any());
        Assert.Empty(Offered);
        Assert.Equal((0, 10), Purse);
        Assert.True(Controller.EventsController.GetEventStatus("c0_lou_digs"));
    }

    [Fact]
    public void A_costume_is_charged_once_comes_off_on_quitting_and_is_free_when_its_scene_restarts()
    {
        static string Worn(CharacterSkinHandler? figure) => figure!.CharacterSkinsSaveData.GetIdString();
        static string WornAtHome() => Worn(Service.Get<EnvironmentService>().CurrentEnvironmentScene!.Character);

        StartGame(new() { Level = 30, Chapter = 2, TasksDone = 3, Stars = 3, Coins = 5000, Credits = 500 });
        string own = WornAtHome();
        Choose = offered => offered[^1];
        Network.LoseAnswer("PurchaseItem");
        OpenTask("Face Up");
        ReadUntilAsked();
        var question = Controller.CurrentNarrativeStateInfo.Nodes.OfType<EventClothingSelectionNode>().Single();
        int price = question.GetCurrencyCostForChoice(MultipleChoiceBase.SelectedChoice.Choice02);
        Assert.NotEqual(0, price);
        ReadUntil("Noodles.");
        Assert.Equal(2, Network.Calls.Count(call => call == "PurchaseItem"));

        Assert.NotEqual(own, Worn(Service.Get<NarrativeCharactersService>().PlayerCharacterModel));

        RestartGame();
        Assert.Equal(own, WornAtHome());
        OpenTask("Face Up");
        ReadUntil("Noodles.");
        Assert.Equal(5500 - price, User.Currency.Coins + User.Currency.CoinTokens);
    }

    [Fact]
    public void A_look_changed_while_a_scene_is_interrupted_is_kept_after_the_scene_ends()
    {
        StartGame(new() { Level = 50, Chapter = 4, TasksDone = 2, Stars = 4, Credits = 50 });
        Choose = offered => offered[^1];
        OpenTask("The Accused Will Rise");
        ReadUntil("Delivery for the defence");

        RestartGame();
        DismissGreetings();
        Click("Wardrobe");
        Pass(3);
        var figure = Scenes.FindAll<PNL_StylesBase>().Single(screen => screen.IsActiveAndEnabled).CharacterModelRef!;
        figure.CharacterSkinsSaveData.SetPartColour("Hair", Color.Parse("#123456"));
        for (int i = 0; i < 2 && !GameFSM.FSM.IsInState("HubWorld"); i++) Press(Key.Escape);
        Pass(3);

        OpenTask("The Accused Will Rise");
        ReadToTheEnd();
        CharacterSkinSaveData.LoadOrGenerateNewCharacter(VeyraCharacterSkinHandler.PlayerCharacterID, out var look, false, false);
        Assert.Equal(Color.Parse("#123456"), look.GetPartColour("Hair"));
    }
}
