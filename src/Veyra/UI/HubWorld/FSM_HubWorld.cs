using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>
/// The game modes for the title and the player's home. Home has a state machine of its own: a main menu, and a state for each
/// screen that opens from it. Other code requests these states by name.
/// </summary>
public static partial class FSM_HubWorld
{
    const string OpenStyleForCreation = "Open Style for Initial Character Creation";

    static StateMachine? fsm;

    public static StateMachine FSM => fsm ?? throw new InvalidOperationException("HubWorld FSM has not been initialised");

    public static bool InMainMenu => GameFSM.FSM.IsInState(FSM) && FSM.IsInState("MainMenu");

    /// <summary>Whether the main menu is open and has finished greeting the player, popups included.</summary>
    public static bool CompletelyInMainMenu => InMainMenu && MainMenuEntry.IsCompleted;

    /// <summary>The main menu's greeting, while that is the current state.</summary>
    internal static Task MainMenuEntry => (FSM.CurrentState as AsyncState)?.onEnterAsyncTask ?? Task.CompletedTask;

    static bool IsLoaded => GameFrameworkBootstrapper.FrameworkInitialised;
    static UIPanelService Panels => Service.Get<UIPanelService>();
    static EnvironmentService Rooms => Service.Get<EnvironmentService>();
    static ILoadingTransitionService Transitions => Service.Get<ILoadingTransitionService>();

    /// <summary>Rebuilds home for the player now logged in. Away from home there is nothing to rebuild.</summary>
    internal static void SwitchUserAccount()
    {
        if (GameFSM.FSM.IsInState(FSM) && FSM.CurrentState?.Name is "MainMenu" or "Settings" or "Mailbox")
            FSM.ChangeState("SwitchUserAccount");
    }

    [ProgramLoad]
    static void Init() =>
        (fsm, shownProgEventRewards) = (new("HubWorld", (_, _) => State_HubWorld_OnEnter(), _ => State_HubWorld_OnUpdate()), false);

    [FSMContructor]
    static void ConstructHubWorldFSM(StateMachineConstructor fsm)
    {
        fsm.AddState(FSM)
            .AddState(new State("Splash", (_, _) => Panels.ShowOnly(UIPanelIds.Splash), _ => AskToQuitOnEscape(),
                _ => Panels.Hide(UIPanelIds.Splash)))
            .AddTransition("Loading", "HubWorld", () => IsLoaded && !ServerService.User.IsNewUser, name: "Game Loaded")
            .AddTransition("Loading", "Splash", () => IsLoaded && ServerService.User.IsNewUser, name: "Game Loaded -  New User")
            .AddTransition("Splash", "Narrative", name: "Start Intro Narrative")
            .AddTransition("Splash", "Match3", null, Cover(LoadingTransitionId.EnterMatch3), "Start Intro Match3")
            .AddTransition("HubWorld", "TasksMenu", name: "Open Tasks")
            .AddTransition("HubWorld", "Style", name: "Open Styles Menu")
            .AddTransition("HubWorld", "Narrative", null, Cover(LoadingTransitionId.Other), "Return to Narrative after FTUE")
            .AddTransition("CreateCharactor", "StylesFTUE", null, Cover(LoadingTransitionId.EnterStyleCustomisation), OpenStyleForCreation)
            .AddTransition("Splash", "StylesFTUE", name: OpenStyleForCreation)
            .AddTransition("HubWorld", "Splash", name: "Return to splash screen")
            .AddTransition("Splash", "HubWorld", name: "Jump to main game from splash");
        AddStates();
        AddTransitions();
        FSM.SetStartState("MainMenu");
        EventManager.Listen<HubWorld.ShowOutOfLives>(ShowOutOfLives);
        EventManager.Listen<OutOfLives>(ShowOutOfLives);

        static Func<Task> Cover(LoadingTransitionId id) => () => Transitions.ShowTransition(id);
    }

    static void AddStates() => FSM
        .AddState(new AsyncState("MainMenu", State_MainMenu_OnEnter))
        .AddState(PanelState("Settings", UIPanelIds.Settings, () => Panels.Hide(UIPanelIds.Currency)))
        .AddState(PanelState("Mailbox", UIPanelIds.Mailbox))
        .AddState(PanelState("PhotoMode", UIPanelIds.PhotoMode, () => Panels.Hide(UIPanelTags.HubWorld)))
        .AddState(PanelState("EnvironmentCustomisation", UIPanelIds.HubWorldEnvironmentDecorations, BeforeDecorating, AfterDecorating))
        .AddState(PanelState("OutOfLives", UIPopupIds.PopupNotEnoughLives))
        .AddState(PanelState("Goals", UIPopupIds.PopupGoals, BeforeGoals))
        .AddState(PanelState("PiggyBank", UIPanelIds.PiggyBank))
        .AddState(PanelState("VisitFriend", UIPanelIds.VisitFriend, () => Panels.HideAllExcept(UIPanelIds.VisitFriend), AfterVisit))
        .AddState(new State("SwitchUserAccount", (_, _) => State_SwitchUserAccount_OnEnter().Forget()));

    static void AddTransitions() => FSM
        .AddTransition("MainMenu", "Settings", name: "Open Settings")
        .AddTransition("Settings", "MainMenu", Dismissed(UIPanelIds.Settings), name: "Close Settings")
        .AddTransition("MainMenu", "EnvironmentCustomisation", name: "Open Environment Customisation")
        .AddTransition("EnvironmentCustomisation", "MainMenu", name: "Close Environment Customisation")
        .AddTransition("EnvironmentCustomisation", "OutOfLives", name: "Out Of Lives")
        .AddTransition("OutOfLives", "EnvironmentCustomisation", name: "Close Out of Lives")
        .AddTransition("MainMenu", "Mailbox", name: "Open Mailbox")
        .AddTransition("Mailbox", "MainMenu", Dismissed(UIPanelIds.Mailbox), name: "Close Mailbox")
        .AddTransition("MainMenu", "PiggyBank", name: "Open Piggy Bank")
        .AddTransition("PiggyBank", "MainMenu", Dismissed(UIPanelIds.PiggyBank), name: "Close Piggy Bank")
        .AddTransition("MainMenu", "PhotoMode", name: "Open Photo Mode")
        .AddTransition("PhotoMode", "MainMenu", Dismissed(UIPanelIds.PhotoMode), name: "Close Photo Mode")
        .AddTransition("MainMenu", "OutOfLives", name: "Out Of Lives")
        .AddTransition("OutOfLives", "MainMenu", Dismissed(UIPopupIds.PopupNotEnoughLives), name: "Close Out of Lives")
        .AddTransition("OutOfLives", "OutOfLives", name: "Out Of Lives")
        .AddTransition("OutOfLives", "Mailbox", name: "Open Mailbox")
        .AddTransition("OutOfLives", "PiggyBank", name: "Open Piggy Bank")
        .AddTransition("MainMenu", "Goals", name: "Open Goals")
        .AddTransition("Goals", "MainMenu", Dismissed(UIPopupIds.PopupGoals), name: "Close Goals")
        .AddTransition("OutOfLives", "Goals", name: "Open Goals")
        .AddTransitionOnEvent<GoToEnvironmentGoalEvent>("Goals", "EnvironmentCustomisation", name: "Go to Goal Environment")
        .AddTransition("Mailbox", "VisitFriend", name: "Visit Friend")
        .AddTransition("VisitFriend", "Mailbox", Dismissed(UIPanelIds.VisitFriend), name: "Finished Visiting Friend")
        .AddTransition("MainMenu", "MainMenu", name: "Reload Main Menu")
        .AddTransition("MainMenu", "SwitchUserAccount", name: "Switch User Account")
        .AddTransition("SwitchUserAccount", "MainMenu", name: "Re-open main menu after user account switch")
        .AddTransition("Settings", "SwitchUserAccount", name: "Switch User Account")
        .AddTransition("Mailbox", "SwitchUserAccount", name: "Switch User Account");

    /// <summary>A state that shows a panel.</summary>
    static State PanelState(string name, PanelID panel, Action? before = null, Action? after = null) => new(name,
        onEnter: (_, _) =>
        {
            before?.Invoke();
            Panels.Show(panel);
        },
        onExit: _ =>
        {
            Panels.Hide(panel);
            after?.Invoke();
        });

    /// <summary>
    /// Escape goes to the panel, which knows what closing involves. If the panel closes by itself, its state has to end too.
    /// </summary>
    static Func<bool> Dismissed(PanelID panel) => () => !Panels.PanelIsActive(panel);

    static void State_HubWorld_OnEnter()
    {
        bool hasLostLastLife = GameFSM.FSM.PreviousState?.Name == "Match3" && !ServerService.User.CoreData.Lives.HasLives;
        FSM.SetStartState(hasLostLastLife ? "OutOfLives" : "MainMenu");
        Rooms.ShowHubWorldEnvironmentAsync().Forget();
    }

    static void State_HubWorld_OnUpdate()
    {
        if (FSM.IsInState("MainMenu") && !PNL_Hub.IsChangingState) AskToQuitOnEscape();
    }

    static void AskToQuitOnEscape()
    {
        if (BackKey.Take()) VeyraHelpers.AskUserIfWantCloseApp();
    }

    static void ShowOutOfLives()
    {
        if (GameFSM.FSM.IsInState(FSM)) FSM.ChangeState("OutOfLives");
    }

    static void BeforeDecorating()
    {
        Rooms.ShowHomeEnvironmentAsync(showLoading: true).Forget();
        Panels.Hide(UIPanelIds.HubWorldMenu);
    }

    static void AfterDecorating() => Rooms.ResetCameraPosition(immediate: false);

    static void BeforeGoals()
    {
        Panels.HideAllExcept([UIPopupIds.PopupGoals, UIPanelIds.Currency]);
        ShowPurses(lives: false);
    }

    static void AfterVisit()
    {
        Service.Get<VisitFriendsService>().RestoreOwnRooms().Forget();
        ShowPurses(lives: true);
        PNL_Currency.SetSettingsButtonVisibility(false);
    }

    static void ShowPurses(bool lives)
    {
        Panels.Show(UIPanelIds.Currency);
        PNL_Currency.ToggleVisibleCurrencies(new() { Coins = true, CoinTokens = true, Lives = lives, PlusIconsShowing = true });
    }
}
