using Veyra.UI;

namespace Veyra.Tests.Story;

/// <summary>Plays the story from the task list.</summary>
public abstract class TaskMenuTest : StoryTest
{
    protected const string Home = "HubWorld.MainMenu", List = "TasksMenu.TasksList", Drawer = "TasksMenu.ChapterComplete";

    protected static IEnumerable<UI_TaskButton> Cards => Scenes.FindAll<UI_TaskButton>().Where(card => card.IsActiveAndEnabled);

    /// <summary>The next step of the story, and its price.</summary>
    protected static IEnumerable<string> WordsOnStoryButton => Scenes.Find<UI_StoryButton>()!.Object.GetComponentsInChildren<Label>()
        .Select(label => label.Text).Where(text => text != "Story");

    protected static bool PlayGlows => PNL_Hub.HubInstance.PlayButtonTransform.Find("Light")!.Object.ActiveSelf;

    /// <summary>Whether the figure's speech bubble leads to where stars are won.</summary>
    protected static bool AsksForStars => Scenes.Find<UI_SpeechBubble>()!.Transform.Find("Bubble")!.Object.ActiveSelf;

    protected static void OpenList()
    {
        Click("Story");
        UntilIn(List);
    }

    protected static void ClickCard(string task) =>
        Click(Cards.Single(card => card.Task == TaskNamed(task)).Object.GetComponentInChildren<Label>()!.Text);

    protected static void UntilOpen(Larkspur.UIPanels.PanelID popup) => Until(() => Panels.PanelIsActive(popup) && !Panels.PanelsAnimating);

    protected void PlayTask(string task)
    {
        int exits = Exits.Count;
        ClickCard(task);
        Until(() => Exits.Count > exits || TakeRewards());
    }
}
