using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.TaskSystem;

namespace Veyra.Tests.Story;

/// <summary>Leaves a task that has an answer for ten credits, and comes back to it.</summary>
public sealed class ResumingTests : StageTest
{
    const string FirstLine = "Wednesday.", BeforeThePrice = "Somebody on the stairs has coughed", AfterThePrice = "Thirty cups";

    public ResumingTests() => StartGame(new() { Level = 14, Chapter = 1, TasksDone = 1, Stars = 2 });

    static (int Stars, int Credits) Purse => (User.Currency.Stars, User.Currency.CoinTokens);

    static void OpenTask()
    {
        DismissGreetings();
        Click("Story");
        Pass(2);
        Click("Ink Can't Swim");
        AwaitScene();
        StepUntil(() => Line != "", seconds: Blink);
    }

    [Fact]
    public void A_scene_begins_again_for_nothing_when_the_window_was_closed()
    {
        OpenTask();
        ReadUntil("thirty people");

        RestartGame();
        OpenTask();
        Assert.StartsWith(FirstLine, Line);
        Assert.Equal((0, 20), Purse);
        Assert.Equal("", Troubles);
    }

    [Fact]
    public void A_paid_answer_is_charged_once_and_the_scene_goes_on_after_it_when_the_window_was_closed()
    {
        OpenTask();
        ReadUntil(BeforeThePrice);
        Network.LoseAnswer("PurchasePremiumChoice");
        Choose = offered =>
            offered.Single(answer => answer.GetComponentsInChildren<Label>().Exists(label => label.Text.Contains("A round")));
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
}
