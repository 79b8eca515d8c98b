using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.UI;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>
/// The mode in which levels are played. A level is loaded, introduced and played until it is won or lost, which leads to the next
/// one, a retry or out of the mode. The states only show panels and call services. Panels, services and a script change the state
/// by name.
/// </summary>
public static class FSM_Match3
{
    const string Mode = "Match3", Home = "HubWorld";

    /// <summary>Lets the player see the last move before the panel covers it.</summary>
    const float SecondsBeforeLoss = 2;

    static StateMachine? fsm;

    /// <summary>Cancels what a state is still waiting for when it is left.</summary>
    static CancellationTokenSource stateCancel = new();

    public static StateMachine FSM => fsm ?? throw new InvalidOperationException("Match3 FSM has not been initialised");

    /// <summary>The screen is being covered to switch to another mode, and the player's input no longer counts.</summary>
    public static bool IsLeaving { get; private set; }

    /// <summary>The player is closing the window, and is being asked whether to leave the level.</summary>
    public static bool IsClosingGame { get; private set; }

    /// <summary>Checks the mode too, as the state machine keeps its last state after the mode is left.</summary>
    public static bool IsIn(string stateName) => fsm is not null && !IsLeaving && GameFSM.FSM.IsInState(fsm) && fsm.IsInState(stateName);

    /// <summary>Leaves the mode, unless that is already in progress.</summary>
    public static Task GoHome() => LeaveFor(Home);

    /// <summary>Returns to the previous mode if the player can stay there, else home.</summary>
    public static void GoBack() =>
        LeaveFor(GameFSM.FSM.PreviousState?.Name is ("TasksMenu" or "Style" or "Splash") and var previous ? previous : Home).Forget();

    static bool IsPastStory => StoryLevel > VeyraServerSettings.Settings.MaxMatch3Level;

    /// <summary>Past the story, levels are played for a competition.</summary>
    static bool LacksCompetition => IsPastStory && (!Endless.EndlessModeFeatureEnabled || !Endless.IsInCompetition);

    [ProgramLoad]
    static void Init()
    {
        (IsLeaving, IsClosingGame, stateCancel) = (false, false, new());
        GameLoop.MayClose = () => !AskBeforeClosing();
        fsm = new StateMachine(Mode, onExit: _ => State_Match3_OnExit().Forget());
    }

    [FSMContructor]
    static void ConstructMatch3FSM(StateMachineConstructor fsm)
    {
        const string Affordable = "from Match3 due to required currency gained";
        fsm.AddState(FSM)
            .AddTransitionOnEvent<StartNextLevel>(Home, Mode, name: "Start Level")
            .AddTransition(Home, Mode, name: "Start Level")
            .AddTransition(Home, Mode, HasLevelToTry, name: "Start Test Level")
            .AddTransition("Splash", Mode, HasLevelToTry, name: "Start Test Level")
            .AddTransition(Mode, Home, null, () => CoverExit(LoadingTransitionType.Rapid), "Exit Level")
            .AddTransition(Mode, "Splash", null, CoverExit, "Exit Level")
            .AddTransition(Mode, "Narrative", null, CoverExit, $"Transition to Narrative {Affordable}")
            .AddTransition(Mode, "TasksMenu", null, CoverExit, $"Transition to Tasks Menu {Affordable}")
            .AddTransition(Mode, "Style", null, CoverExit, $"Transition to Styles Menu {Affordable}");

        FSM.AddState(new State("PlayLevel", (_, _) => State_PlayLevel_OnEnter(), _ => State_PlayLevel_OnUpdate()))
            .AddState(Leavable("PreGame", State_PreGame_OnEnter))
            .AddAsyncState(Loading("RestartLevel", State_RestartLevel_OnEnter, LoadingTransitionId.NextMatch3Level),
                "PreGame", null, "Restarting Level")
            .AddState(Leavable("FashionBoostInfo", State_FashionBoostInfo_OnEnter))
            .AddState(Leavable("EndOfRound", () => LevelFlow.CompleteLevelAsync().Forget()))
            .AddState(new State("OutOfMoves", (_, _) => State_OutOfMoves_OnEnter().Forget()))
            .AddState(Leavable("Rewards", () => State_Rewards_OnEnter().Forget()))
            .AddState(new State("CheckExitLevel", (_, _) => Panels.Show(UIPanelIds.ExitMatch3),
                onExit: _ => State_CheckExitLevel_OnExit()))
            .AddAsyncState(Loading("LoadLevel", State_LoadLevel_OnLoad, LoadingTransitionId.EnterMatch3),
                "PreGame", null, "Level load complete")
            .AddTransition("PreGame", "PlayLevel", null, ShowBoosterIntro, "Start level")
            .AddTransition("PreGame", "FashionBoostInfo", name: "View Fashion Boost Info")
            .AddTransition("FashionBoostInfo", "PreGame", name: "Exit Fashion Boost Info")
            .AddTransition("FashionBoostInfo", "PlayLevel", null, ShowBoosterIntro, "Start level from Fashion Boost Info")
            .AddTransition("LoadLevel", "PlayLevel", name: "Start level")
            .AddTransition("PlayLevel", "EndOfRound", name: "Level complete")
            .AddTransition("EndOfRound", "OutOfMoves", name: "Out of moves")
            .AddTransition("OutOfMoves", "PreGame", name: "Restart level")
            .AddTransition("OutOfMoves", "PlayLevel", name: "Continue level")
            .AddTransition("OutOfMoves", "RestartLevel", name: "Immediately restart FTUE level")
            .AddTransition("EndOfRound", "Rewards", name: "Show rewards")
            .AddTransition("Rewards", "LoadLevel", name: "Load next level")
            .AddTransition("PlayLevel", "CheckExitLevel", ExitKeyPressed, name: "Exit Level")
            .AddTransition("CheckExitLevel", "PlayLevel", name: "Cancel exit")
            .SetStartState("LoadLevel");
        foreach (var state in FSM.States) state.Exited += EndStateWork;
    }

    static State Leavable(string name, Action onEnter) => new(name, (_, _) => onEnter(), _ => ExitOnBackButtonPressed());

    static LoadingAsyncState Loading(string name, Func<CancellationToken, Task> load, LoadingTransitionId transition) =>
        new(name, () => LoadOrGoHome(load), transition, showLoadingTransition: false);

    static bool HasLevelToTry() => LevelStart.Level is not null || Match3TestLevel.Current is { TestLevel: not null, WasStarted: false };

    // If a booster is armed, the key disarms it first.
    static bool ExitKeyPressed() => !IsLeaving && BoosterService.EnabledBooster is null && BackKey.Take();

    /// <summary>
    /// Closing the window asks the same question as leaving the level, and costs the same. If the question is already open, or an
    /// alert would hide it, the game closes at once.
    /// </summary>
    static bool AskBeforeClosing()
    {
        bool isPlaying = Service.TryGet<Match3Service>() is { IsPlayingLevel: true } && IsIn("PlayLevel");
        if (!isPlaying || ModalPanel.Top is { IsAlert: true }) return false;
        IsClosingGame = true;
        FSM.ChangeState("CheckExitLevel");
        return true;
    }

    static void ExitOnBackButtonPressed()
    {
        if (BackKey.Take()) GoBack();
    }

    static void EndStateWork()
    {
        stateCancel.Cancel();
        stateCancel = new();
    }

    static Task LeaveFor(string mode) => IsLeaving || !GameFSM.FSM.IsInState(FSM) ? Task.CompletedTask : GameFSM.FSM.ChangeStateAsync(mode);

    static Task CoverExit() => CoverExit(LoadingTransitionType.Default);

    static async Task CoverExit(LoadingTransitionType type)
    {
        IsLeaving = true;
        LevelFlow.BoardUI?.ToggleInputEnabled(false);
        try { await Transitions.ShowTransition(LoadingTransitionId.ExitMatch3, type); }
        finally { IsLeaving = false; }
    }

    /// <summary>If loading fails, returns home, so that the player isn't stuck on an empty, covered screen.</summary>
    static async Task LoadOrGoHome(Func<CancellationToken, Task> load)
    {
        var left = stateCancel.Token;
        try
        {
            await Transitions.StartTransition(LoadingTransitionId.EnterMatch3, LoadingTransitionType.Rapid);
            await load(left);
        }
        catch (Exception error) when (!left.IsCancellationRequested)
        {
            EngineLog.Exception(error);
            await GiveUpLoading();
            Panels.GetPopup(UIPopupIds.PopupError).SetTitle(FailureTexts.ErrorTitle).SetBodyText("Level_LoadFailed").ShowPopupOnTop();
        }
    }

    static async Task GiveUpLoading()
    {
        try { await GoHome(); }
        finally { Transitions.AllowTransitionFadeOut(); }
    }

    static async Task State_LoadLevel_OnLoad(CancellationToken left)
    {
        // The last win decides which level comes next.
        await LevelFlow.WaitMatch3ResultsSaved();
        await LevelStart.Apply();
        if (LacksCompetition)
        {
            await GiveUpLoading();      // the next competition is joined from home
            return;
        }
        if (IsEndless && !Endless.IsInCompetition) throw new InvalidOperationException("Can't play endless mode when not in competition!");
        Endless.StartedEndlessMode = IsPastStory;       // whichever button led here
        await Effects.LoadPlayerCharacter();
        var rooms = Service.Get<IEnvironmentService>();
        rooms.DeactivateAllEnvironments();
        rooms.ResetCameraPosition(immediate: true);     // before the board takes over the camera
        BoosterService.ClearLoadedBoosters();

        int level = IsPastStory ? Endless.GetEndlessLevelID(Player.CoreData.EndlessMatch3Level) : StoryLevel;
        if (!Levels.IsLevelCached(level)) await Transitions.StartTransition(LoadingTransitionId.EnterMatch3, LoadingTransitionType.Default);
        if (!Levels.LevelLoaded) await LoadLevel();
        await Wait.NextFrame();     // creates the board in a separate frame
        ShowLevel(left);
    }

    static async Task State_RestartLevel_OnEnter(CancellationToken left)
    {
        if (LacksCompetition)
        {
            await GiveUpLoading();      // the last competition's prize was claimed between the two attempts
            return;
        }
        var given = Levels.GivenLevel;
        await LevelFlow.EndLevel();
        // A level created by the loader has released its pieces by now, and must be loaded again.
        if (given is null)
        {
            EngineLog.Info("State_RestartLevel_OnEnter: Loading next level.");
            await Levels.LoadNextLevel(0);
        }
        else
        {
            EngineLog.Info("State_RestartLevel_OnEnter: Previous Level is being loaded.");
            Levels.LoadLevel(given, false, Match3TestLevel.Current?.Seed ?? 0);
        }
        await Effects.LoadPlayerCharacter();
        ShowLevel(left);
    }

    static async Task LoadLevel()
    {
        if (Match3TestLevel.Current is { TestLevel: { } test } marker)
        {
            marker.WasStarted = true;
            Levels.LoadLevel(test, false, marker.Seed);
        }
        else await Levels.LoadNextLevel(0);
    }

    static void ShowLevel(CancellationToken left)
    {
        if (left.IsCancellationRequested)
        {
            Levels.UnloadLevel();
            return;
        }
        LevelFlow.CreateLevelBoard(false);
        if (!LevelStart.PlaysItself) Panels.Show(UIPanelIds.PreGame);
    }

    static void State_PreGame_OnEnter()
    {
        Panels.HideAllExcept([.. CoverPanels, UIPanelIds.PreGame, UIPanelIds.Match3Background]);
        Panels.Show(UIPanelIds.Match3Background);
        Panels.Show(UIPanelIds.Match3SectionBorder);
        Transitions.AllowTransitionFadeOut();
        if (LevelStart.PlaysItself)
        {
            FSM.ChangeState("PlayLevel");
            return;
        }
        if (!Panels.ActivePanels.Contains(UIPanelIds.PreGame)) Panels.Show(UIPanelIds.PreGame);
        Panels.Show(UIPanelIds.Currency);
    }

    /// <summary>What may cover a level's first panel: a transition that is about to end, and a lesson that the panel has started.</summary>
    static PanelID[] CoverPanels =>
        [UIPanelIds.RapidSceneTranstionEffect, UIPanelIds.SceneTransitionOverlay, UIPanelIds.FTUEDialogue, UIPanelIds.Darkenator];

    static void State_FashionBoostInfo_OnEnter()
    {
        Panels.Hide(UIPanelTags.Match3UI);
        Panels.Show(UIPanelIds.FashionBoost);
    }

    // Without a heart the level doesn't start, so no booster is used up.
    static void ShowBoosterIntro()
    {
        if (Player.CoreData.Lives.HasLives) Panels.Show(UIPanelIds.IntroBoosters);
    }

    static void State_PlayLevel_OnEnter()
    {
        // A level in progress may have taken the last heart.
        if (!Player.CoreData.Lives.HasLives && !LevelFlow.LevelActive)
        {
            GoHome().Forget();
            return;
        }
        LevelFlow.PlayLevel(false);
        Panels.Hide(UIPanelTags.Match3Popups);
        Panels.Hide(UIPanelIds.Currency);
        foreach (var panel in (ReadOnlySpan<PanelID>)[UIPanelIds.Match3Background, UIPanelIds.Match3SectionBorder, UIPanelIds.Match3])
            if (!Panels.ActivePanels.Contains(panel)) Panels.Show(panel);
    }

    static void State_PlayLevel_OnUpdate()
    {
        if (!IsLeaving) LevelFlow.CheckGameComplete();
    }

    static async Task State_OutOfMoves_OnEnter()
    {
        Panels.Hide(UIPanelTags.Match3UI);
        await Wait.Seconds(SecondsBeforeLoss, stateCancel.Token);
        if (IsLeaving) return;
        Panels.Show(UIPanelIds.EORLose);
        Panels.Show(UIPanelIds.Currency);
    }

    static void State_CheckExitLevel_OnExit()
    {
        IsClosingGame = false;
        Panels.Hide(UIPanelIds.ExitMatch3);
    }

    static async Task State_Rewards_OnEnter()
    {
        Panels.Hide(UIPanelTags.Match3UI);
        Panels.Show(UIPanelIds.Currency);
        Panels.Show(UIPanelIds.Rewards);
        await LevelFlow.EndLevel();
    }

    static async Task State_Match3_OnExit()
    {
        Panels.Hide(UIPanelTags.Match3);
        await LevelFlow.EndLevel();
    }
}
