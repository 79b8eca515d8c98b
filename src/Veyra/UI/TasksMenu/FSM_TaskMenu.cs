using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Scripts;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The mode in which the player picks a task, and gets what a finished chapter pays.</summary>
public static class FSM_TaskMenu
{
    public const string StateName = "TasksMenu", TasksList = "TasksList", ChapterComplete = "ChapterComplete",
        RewardsScreen = "RewardsScreen";

    const string Hub = "HubWorld";

    static StateMachine? fsm;

    public static StateMachine FSM => fsm ?? throw new InvalidOperationException("Task menu FSM has not been initialised");

    /// <summary>Lets a chapter end without its panel.</summary>
    public static bool DisableChapterComplete { get; set; }

    /// <summary>Whether the story has run out, and the player hasn't asked to see the tasks all the same.</summary>
    internal static bool IsOutOfTasks =>
        PlayerStory.MainChapter > VeyraServerSettings.Settings.MaxChapter && !Tasks.DisableOutOfTasksScreen;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    static bool ShouldAutoExit => EmbeddedScriptService.ExecuteCustom<bool>("ShouldAutoExitTaskMenu");

    /// <summary>Leaves the mode, unless it has been left already.</summary>
    public static Task GoHome() => GameFSM.FSM.IsInState(StateName) ? GameFSM.FSM.ChangeStateAsync(Hub) : Task.CompletedTask;

    [ProgramLoad]
    static void Reset() => (fsm, DisableChapterComplete) = (null, false);

    [FSMContructor]
    static void ConstructNarrativeFSM(StateMachineConstructor root)
    {
        fsm = new StateMachine(StateName, (_, _) => ChooseFirstState())
            .AddState(new State(TasksList, (_, _) => ShowTasksList(), onExit: _ => Panels.Hide(UIPanelIds.TaskSelection)))
            .AddState(new State(ChapterComplete, (_, _) => ShowChapterComplete(), onExit: _ => Panels.Hide(UIPanelIds.ChapterComplete)))
            .AddState(new State(RewardsScreen, (_, _) => ShowRewards(UIPanelIds.TaskCompletedRewards),
                onExit: _ => Panels.Hide(UIPanelIds.TaskCompletedRewards)))
            .AddTransition(TasksList, ChapterComplete, name: "Transition To ChapterComplete State from Main HubWorld Menu")
            .AddTransition(ChapterComplete, TasksList, name: "Transition To Tasks List from ChapterComplete")
            .AddTransition(TasksList, RewardsScreen, name: "Transition To RewardsScreen State from Main HubWorld Menu")
            .AddTransition(RewardsScreen, TasksList, name: "Transition To Tasks List from RewardsScreen")
            .SetStartState(TasksList);
        root.AddState(fsm)
            .AddTransition(StateName, StateName, name: "Reopen task menu")
            .AddTransition(StateName, Hub, name: "Transition To Hub From Tasks Menu")
            .AddTransition(StateName, "Match3", name: "Transition To Match3 From Tasks Menu")
            .AddTransition(StateName, "StylesFTUE", name: "Open FTUE Styles from Task 0 in TasksMenu")
            .AddTransition(StateName, FSM_Narrative.StateName, name: "Transition To Narrative Scene From Tasks Menu");
    }

    /// <summary>Rewards that are still owed count too: the game may have been closed between a chapter's end and its drawer.</summary>
    static void ChooseFirstState()
    {
        bool isOwed = PlayerStory.Narrative.OnDefaultBranch && PlayerStory.Branch.LastStoryChapter < PlayerStory.Branch.StoryChapter;
        bool hasChapterEnded = isOwed || Tasks.ChapterStatus != StatusOfChapter.InProgress;
        FSM.SetStartState(hasChapterEnded && !ShouldAutoExit ? ChapterComplete : TasksList);
    }

    static void ShowTasksList()
    {
        if (IsOutOfTasks || ShouldAutoExit)
        {
            GoHome().Forget();
            return;
        }
        Panels.ShowOnly(UIPanelIds.TaskSelection);
        Panels.Show(UIPanelIds.Currency);
        PNL_Currency.ToggleVisibleCurrencies(_coins: true, _coinTokens: false, _stars: true, _lives: false, _medals: false,
            _plusIconsShowing: true);
        PNL_Currency.SetSettingsButtonVisibility(true);
        if (PlayerStory.Narrative.OnDefaultBranch && PlayerStory.Branch.StoryChapter == 0
            && Tasks.GetCompletedTasksThisChapter(true, true) == 1)
            EventManager.Fire(FSM, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_TaskListOpened));
    }

    static void ShowChapterComplete()
    {
        if (!DisableChapterComplete) ShowRewards(UIPanelIds.ChapterComplete);
    }

    static void ShowRewards(PanelID panel)
    {
        Panels.Hide(UIPanelIds.HubWorldMenu);
        Panels.Show(panel);
    }
}
