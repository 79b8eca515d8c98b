using Backend.Client;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;
using static Veyra.Server.Narrative;
using static Veyra.TaskSystem.TaskNode;

namespace Veyra.Tests.Story;

public sealed class TaskMenuTests : TaskMenuTest
{
    [Fact]
    public void A_task_is_charged_once_even_across_a_restart_and_pays_out_when_done()
    {
        Begin(new() { Level = 3, Stars = 2, LessonsLeft = [FTUESectionId.TasksMenuTask01Introduction] });
        Snap("home");
        OpenList();
        Snap("first-task");
        Network.LoseAnswer("StartTask");
        Reader.StopsAt =
            Await(TaskNamed("0-2").LoadDialogueScene())!.FindNode<StoryScenes.DialogueNode>()!.dialogueLocHandler.selfDefinedStringValue;
        ClickCard("0-2");
        Step(5, 0.08f);
        Snap("stars");
        Until(() => !Reader.IsReadyToMoveOn);
        Assert.Equal(1, User.Currency.Stars);

        Begin(null);
        OpenList();
        Assert.Single(Texts("Continue"));
        Network.LoseAnswer("CompleteTask");
        PlayTask("0-2");
        Until(() => FSM_HubWorld.InMainMenu && !IsCovered);
        Assert.Equal("200", PNL_Currency.Instance.CoinsLabel.Text);
        Step(12, 0.1f);
        Snap("fee");
        UntilIn(Home);
        Until(() => PNL_Currency.Instance.CoinsLabel.Text == "220");

        Begin(null);
        Assert.Equal((1, 220, 5), (User.Currency.Stars, User.Currency.Coins, User.Currency.Reputation));
        Assert.Equal(("Task_0-3", ""), (Tasks.NextTask!.TaskId, User.Narrative.CurrentNarBranch.ActiveTask));
        OpenList();
        ClickCard("0-3");
        UntilOpen(UIPopupIds.PopupNotEnoughStars);
        Assert.Equal(1, User.Currency.Stars);
    }

    [Fact]
    public void The_story_button_counts_alternative_tasks_as_one()
    {
        Begin(new() { Level = 30, Chapter = 3, TasksDone = 1, Stars = 100 });
        int left = Enumerable.Range(3, VeyraServerSettings.Settings.MaxChapter - 2)
            .SelectMany(chapter => Tasks.GetAllTasksForChapter(chapter))
            .Count(task => task.taskType == TaskType.StandardTask && !task.CheckIfHasBeenCompleted());
        Assert.Single(Texts($"{left - 1} tasks"));      // 3-2 or 3-3
    }

    [Fact]
    public void The_story_button_names_the_started_task_and_not_its_alternative()
    {
        Begin(new() { Level = 30, Chapter = 3, TasksDone = 1, Stars = 3 });
        OpenList();
        Reader.StopsAt =
            Await(TaskNamed("3-3").LoadDialogueScene())!.FindNode<StoryScenes.DialogueNode>()!.dialogueLocHandler.selfDefinedStringValue;
        ClickCard("3-3");
        Until(() => !Reader.IsReadyToMoveOn);

        Begin(null);
        Snap("home-begun");
        Assert.Equal(["Soup for Two", "1 task"], WordsOnStoryButton);
        Assert.False(PlayGlows);
    }

    [Fact]
    public void The_story_button_offers_a_sealed_chapter_before_its_tasks()
    {
        Begin(new() { Level = 22, Chapter = 2, TasksDone = 0, Stars = 1, Core = new { ChUnlk = 1 } });
        Snap("home-sealed");
        Assert.Equal(["Chapter 2", "1"], WordsOnStoryButton);
        Assert.False(PlayGlows || AsksForStars);
        Give("ST");
        Step(2);
        Assert.Equal(["Chapter 2", "1"], WordsOnStoryButton);       // the first task costs two more
    }

    [Fact]
    public void One_of_two_alternative_tasks_can_be_played_and_a_bonus_task_expires_or_is_warned_about()
    {
        Begin(new() { Level = 30, Chapter = 3, TasksDone = 1, Stars = 8 });
        OpenList();
        Snap("either");
        Assert.Single(Texts("or"));
        User.Narrative.CurrentNarBranch.ActiveTask = "Task_3-3";
        Press(Key.Escape);
        UntilIn(Home);
        DismissGreetings();
        OpenList();
        var other = Cards.Single(card => card.Task == TaskNamed("3-2"));
        Assert.Equal(PNL_TaskSelection.TaskViewStatus.AnotherTaskIsActive, other.TaskViewableStatus);
        PlayTask("3-3");
        UntilIn(Home);
        DismissGreetings();
        OpenList();
        Snap("bonus");
        Assert.Equal(["3-4", "3-5", "3-1", "3-3"],
            Cards.OrderBy(card => card.Transform.SiblingIndex).Select(card => card.Task!.uniqueTaskId));
        Assert.Single(Texts("2 of 3 done"));

        ClickCard("3-5");
        UntilOpen(UIPopupIds.PopupYesNo);
        Snap("last-chance");
        Press(Key.Escape);
        Settle();
        Assert.Equal(8, User.Currency.Stars);

        Now += TimeSpan.FromHours(47.9);
        Step(10);
        Assert.Contains(Cards, card => card.Task == TaskNamed("3-4"));
        Now += TimeSpan.FromHours(0.1);
        Until(() => Cards.All(card => card.Task != TaskNamed("3-4")));
        User.Narrative.CurrentNarBranch.ActiveTask = "Task_3-4";
        Assert.False(TaskNamed("3-4").HasExpired);      // a task that was paid for stays
        User.Narrative.CurrentNarBranch.ActiveTask = "";
        PlayTask("3-5");
        UntilIn(Drawer);
        Assert.Equal(4, User.CurrentMainStoryChapter);
    }

    [Fact]
    public void Odiles_nights_can_be_read_in_order_and_their_button_disappears_after_the_last()
    {
        Begin(new()
        {
            Level = 30, Chapter = 3, TasksDone = 0, Stars = 1, Core = new { ChUnlk = 2 }, IsDeveloper = true,
            Story = story => story.SetStoryChapter(2, NarrativeMode.OdileNarrative),
        });
        Panels.Show(UIPanelIds.HubWorldMenu);       // shown again, which must not keep the player's card over the scenes
        Settle();
        OpenList();
        Click("Odile's nights");
        UntilIn(List);
        List<string> states = [];
        FSM_TaskMenu.FSM.OnStateEntered += state => states.Add(state.Name);
        Snap("nights");
        for (int task = 1; task <= 4; task++)
        {
            PlayTask($"n2-{task}");
            Assert.False(Panels.PanelIsActive(UIPanelIds.ReputationCard));
            UntilIn(List);
        }
        Assert.Equal((0, 200 + 4 * 40), (User.Currency.Stars, User.Currency.Coins));
        Assert.DoesNotContain(FSM_TaskMenu.ChapterComplete, states);        // the drawer would be empty
        Assert.True(User.Narrative.OnDefaultBranch);
        Assert.Empty(Texts("Odile's nights"));
        Assert.Single(Texts("Chapter 3 is sealed."));
        AssertNoErrors();
    }

    [Fact]
    public void A_task_that_fails_to_open_stays_paid_for_and_can_be_started_again()
    {
        Begin(new() { Level = 3, Stars = 1 });
        OpenList();
        Network.Fail("SetPlayerData", ApiErrorCode.InvalidRequest);
        ClickCard("0-2");
        Until(() => !IsCovered && Panels.PanelIsActive(UIPopupIds.PopupDefault) && !Panels.PanelsAnimating);
        while (ModalPanel.Top!.GetComponent<PNL_TaskSelection>() is null)
        {
            Press(Key.Escape);
            Step(10, 0.1f);
        }
        PlayTask("0-2");
        UntilIn(Home);
        Assert.Equal((0, true), (User.Currency.Stars, Tasks.HasCompletedTask("Task_0-2")));
    }

    [Fact]
    public void The_idle_task_list_allocates_no_memory()
    {
        Begin(new() { Level = 30, Chapter = 3, TasksDone = 1, Stars = 8 });
        OpenList();
        Step(30, 0.1f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(20, 0.001f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Writer_tools_page_through_all_tasks_and_change_story_flags()
    {
        Begin(new() { Level = 14, Chapter = 1, Stars = 4, Reputation = 40, IsDeveloper = true });
        new SceneObject("Tools").AddComponent<UI_DebugWritersTools>().UI_Toggle();
        OpenList();
        Click("Page on");
        Until(() => Cards.Count() == Tasks.GetAllTasksForChapter(2).Count);
        Snap("writers");
        Assert.Equal(1, User.CurrentMainStoryChapter);

        Click("Trust and flags");
        UntilOpen(UIPanelIds.NarrativeDebugMenu);
        var flag = Scenes.FindAll<NarrativeEventDebugToggle>().First(row => row.IsActiveAndEnabled);
        flag.UI_RightButtonClicked();
        Snap("flags");
        Assert.True(Controller.EventsController.GetEventStatus(flag.Object.GetComponentInChildren<Label>()!.Text));
        Press(Key.Escape);
        Step(10, 0.1f);

        Click("Rooms");
        Step(5, 0.1f);
        Snap("writers-rooms");
        Assert.All(Cards, card => Assert.InRange(card.Task!.CurrencyCost, 0, User.ReputationRank + 1));
        Assert.Single(Texts($"Unlocks at Rank {User.ReputationRank + 2}"));

        var decorating = Panels.GetPanel<PNL_EnvironmentDecorations>();
        Cards.MinBy(card => card.Transform.SiblingIndex)!.UI_TaskButtonClicked();
        Until(() => decorating.GetClickableEnvironmentItemButtons().Count > 0 && !IsCovered && !Panels.PanelsAnimating);
        Step(10, 0.1f);
        Snap("writers-furnish");
        Click("Not now");
        Until(() => Cards.Any() && decorating.IsPanelClosed);
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupDefault));
        AssertNoErrors();
    }

    [Fact]
    public void Writer_tools_warn_of_locked_bonus_tasks_and_skip_a_task_for_its_rewards()
    {
        Begin(new() { Level = 30, Chapter = 3, TasksDone = 2, IsDeveloper = true });
        new SceneObject("Tools").AddComponent<UI_DebugWritersTools>().UI_Toggle();
        OpenList();
        Snap("writers-bonus");
        Assert.Single(Texts("Will Lock Bonus Task: Hearsay Is Missing"));
        var skip = Texts("Skip").Single(label => label.GetComponentInParent<UI_TaskButton>()?.Task == TaskNamed("3-4"));
        InputFeed.MovePointer(Panels.UICamera!.WorldToScreen(skip.Transform.Position));
        InputFeed.PressPointer();
        Step(1);
        InputFeed.ReleasePointer();
        Until(() => !Texts("Will Lock Bonus Task: Hearsay Is Missing").Any());

        Begin(null);
        Assert.Equal((true, 200 + 2 * 20), (Tasks.HasCompletedTask("Task_3-4"), User.Currency.Coins));
        AssertNoErrors();
    }

    [Fact]
    public void Furnishing_tasks_have_their_own_list_and_must_be_done_in_order()
    {
        Begin(new() { Level = 8, Chapter = 1, TasksDone = 0, Reputation = 40 });
        Panels.GetPanel<PNL_Hub>().UI_DecorationsButtonPressed();
        UntilIn("HubWorld.EnvironmentCustomisation");
        var decorating = Panels.GetPanel<PNL_EnvironmentDecorations>();
        decorating.OpenTasksList();
        UntilOpen(UIPanelIds.CustomisationTaskSelection);
        Until(() => Cards.Any());
        var cards = Cards.OrderBy(card => card.Transform.SiblingIndex).ToList();
        Assert.Equal(cards[0], Assert.Single(cards, card => card.TaskHierarchyStatus == UI_TaskButton.TaskHierarchyType.Normal));
        cards[2].UI_TaskButtonClicked();
        Step(5, 0.1f);
        Snap("rooms");
        Assert.Single(Texts("Before that: First box"));

        Scenes.FindAll<UI_RoomButton>().Single(room => room.IsActiveAndEnabled && room.Transform.SiblingIndex == 1).UI_Choose();
        Step(2);
        Snap("rooms-locked");
        Assert.Single(Texts("Opens at rank 10"));
        User.CoreData.Reputation = 740;
        Scenes.FindAll<UI_RoomButton>().Single(room => room.IsActiveAndEnabled && room.Transform.SiblingIndex == 2).UI_Choose();
        Step(2);
        Snap("rooms-after-another");
        Assert.Single(Texts("Before that: Delphine's attic"));
        User.CoreData.Reputation = 40;
        Press(Key.Escape);
        Settle();
        Assert.Equal((0, true), (User.CoreData.CurrentRoom, User.Narrative.OnDefaultBranch));

        decorating.OpenTasksList();
        UntilOpen(UIPanelIds.CustomisationTaskSelection);
        var first = DecorationTasks.Open!;
        Cards.Single(card => card.Task == first).UI_TaskButtonClicked();
        Until(() => decorating.GetClickableEnvironmentItemButtons().Count > 0
            && Panels.GetPanel(UIPanelIds.CustomisationTaskSelection).IsPanelClosed);
        Step(10, 0.1f);
        decorating.GetClickableEnvironmentItemButtons()[0].Click();
        Step(10, 0.1f);
        decorating.UI_ConfirmItem();
        Until(() => Exits.Count > 0 && !decorating.SavingEnvironmentChanges);

        Begin(null);
        Assert.True(Tasks.HasCompletedTask(first.TaskId));
        Assert.True(User.Narrative.OnDefaultBranch);
        AssertNoErrors();
    }
}
