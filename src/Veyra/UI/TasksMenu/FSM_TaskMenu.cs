using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Progression;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The game mode for choosing tasks, and for the rewards of a finished chapter.</summary>
public static class FSM_TaskMenu
{
    public const string StateName = "TasksMenu", TasksList = "TasksList", ChapterComplete = "ChapterComplete",
        RewardsScreen = "RewardsScreen";

    const string Hub = "HubWorld";

    static StateMachine? fsm;

    public static StateMachine FSM => fsm ?? throw new InvalidOperationException("Task menu FSM has not been initialised");

    /// <summary>Lets a chapter end without its panel.</summary>
    public static bool DisableChapterComplete { get; set; }

    /// <summary>Whether there is no story left, and the player hasn't asked to see the tasks anyway.</summary>
    internal static bool IsOutOfTasks => TaskSystemService.IsSeasonOver && !Tasks.DisableOutOfTasksScreen;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    /// <summary>Leaves the mode, unless it has been left already.</summary>
    public static Task GoHome() => GameFSM.FSM.IsInState(StateName) ? GameFSM.FSM.ChangeStateAsync(Hub) : Task.CompletedTask;

    [ProgramLoad]
    static void Reset() => (fsm, DisableChapterComplete) = (null, false);

    [FSMContructor]
    static void ConstructNarrativeFSM(StateMachineConstructor root)
    {
        fsm = new StateMachine(StateName, (_, _) => State_TaskSelection_OnEnter())
            .AddState(Showing(TasksList, State_ShowTasksList_OnEnter, UIPanelIds.TaskSelection))
            .AddState(Showing(ChapterComplete, State_ShowChapterComplete_OnEnter, UIPanelIds.ChapterComplete))
            .AddState(Showing(RewardsScreen, State_ShowRewardsScreen_OnEnter, UIPanelIds.TaskCompletedRewards))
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

    static State Showing(string name, Action enter, PanelID panel) => new(name, (_, _) => enter(), onExit: _ => Panels.Hide(panel));

    /// <summary>Rewards still owed count too, as the game may have been closed after a chapter's end before it could show them.</summary>
    static void State_TaskSelection_OnEnter()
    {
        // A night has already paid with its last task, so it would end with an empty drawer.
        if (!PlayerStory.Narrative.OnDefaultBranch && !Service.Get<IProgressionSystemService>().HasRewardsOrUnlocksToGive)
            Tasks.ChapterStatus = StatusOfChapter.InProgress;
        bool isOwed = PlayerStory.Narrative.OnDefaultBranch && PlayerStory.Branch.LastStoryChapter < PlayerStory.Branch.StoryChapter;
        bool hasChapterEnded = isOwed || Tasks.ChapterStatus != StatusOfChapter.InProgress;
        FSM.SetStartState(hasChapterEnded && !PNL_TaskSelection.ShouldAutoExitTaskMenu() ? ChapterComplete : TasksList);
    }

    internal static void State_ShowTasksList_OnEnter()
    {
        if (IsOutOfTasks || PNL_TaskSelection.ShouldAutoExitTaskMenu())
        {
            GoHome().Forget();
            return;
        }
        Panels.ShowOnly(UIPanelIds.TaskSelection);
        Panels.Show(UIPanelIds.Currency);
        PNL_Currency.ToggleVisibleCurrencies(coins: true, coinTokens: false, stars: true, lives: false, medals: false,
            plusIconsShowing: true);
        PNL_Currency.SetSettingsButtonVisibility(true);
        if (PlayerStory.Narrative.OnDefaultBranch && PlayerStory.Branch.StoryChapter == 0
            && Tasks.GetCompletedTasksThisChapter(true, true) == 1)
            EventManager.Fire(FSM, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_TaskListOpened));
    }

    static void State_ShowChapterComplete_OnEnter()
    {
        if (!DisableChapterComplete) ShowRewards(UIPanelIds.ChapterComplete);
    }

    static void State_ShowRewardsScreen_OnEnter() => ShowRewards(UIPanelIds.TaskCompletedRewards);

    static void ShowRewards(PanelID panel)
    {
        Panels.Hide(UIPanelIds.HubWorldMenu);
        Panels.Show(panel);
    }
}
