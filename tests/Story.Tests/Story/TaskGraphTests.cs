using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.Tests.Story;

/// <summary>Features of task graphs that the season doesn't use.</summary>
public sealed class TaskGraphTests : TaskMenuTest
{
    static void SetRemote(string key, string value) => Service.Get<IRemoteConfigService>().ConfigValues[key] = new(value);

    [Fact]
    public void Remote_values_choose_among_the_variants_of_a_branch_and_of_a_scene()
    {
        Begin(new());
        var overview = Tasks.TaskSystemOverviewNode;
        var usual = overview.GetNarrativeBranchNode(NarrativeMode.MarenNarrative)!;
        var variant = overview.Graph!.AddNode(new NarrativeBranchSelectionNode { abVariantName = "c" });
        overview.Connect(TaskSystemMasterNode.PortOf(NarrativeMode.MarenNarrative), variant, NarrativeBranchSelectionNode.MasterPort);
        usual.Connect(NarrativeBranchSelectionNode.OverridingPort, variant, NarrativeBranchSelectionNode.OverriddenPort);
        var other = new TaskNode
        {
            uniqueTaskId = "other", dialogueSceneAddress = "stories/chapter-1/1-1", dialogueSceneAddressBVariant = "stories/chapter-1/1-2",
        };
        variant.SetChapter(1, TaskChapterGraph.Of(new(), [other]));

        foreach (var (names, first) in ((string, string)[])[("b,c", "other"), ("b, c", "1-1"), ("", "1-1")])
        {
            SetRemote("narrative_chapter_variant_3", names);
            Assert.Equal((names, first), (names, Tasks.GetAllTasksForChapter(1)[0].uniqueTaskId));
            Assert.Equal("2-1", Tasks.GetAllTasksForChapter(2)[0].uniqueTaskId);
        }
        foreach (var (wording, scene) in ((string, string)[])[("A", "1-1"), ("b", "1-2")])
        {
            SetRemote("narrative_dialogue_variant", wording);
            Assert.Equal(scene, Await(other.LoadDialogueScene())!.GraphName);
            other.ReleaseDialogueScene();
        }
    }

    [Fact]
    public void An_autocompleted_task_ends_its_chapter_and_is_paid_when_the_list_is_opened()
    {
        Begin(new() { Level = 14, Chapter = 1, TasksDone = 3 });
        var last = TaskNamed("1-4");
        last.Graph!.AddNode(new EventFlagConditionalNode { eventFlagId = "settled" }).Feed(last, TaskNode.AutoCompletePort);
        Tasks.ProcessAutocompleteTasks();
        Assert.False(last.CheckIfHasBeenCompleted());

        Controller.EventsController.SetEventStatus("settled", true);
        Click("Story");
        UntilIn(Drawer);
        Until(() => GameFSM.FSM.CurrentStatePath == List || TakeRewards());
        UntilIn(List);
        Assert.Single(Texts("Chapter 2 is sealed."));

        Begin(null);
        Assert.Equal((2, 200 + 60 + 200), (User.CurrentMainStoryChapter, User.Currency.Coins));
        AssertNoErrors();
    }
}
