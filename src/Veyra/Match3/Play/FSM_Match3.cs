using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;

namespace Veyra.Match3;

/// <summary>The mode in which levels are played. A level is loaded, played and decided, and leads to the next one, to another try or out.</summary>
public static class FSM_Match3
{
    const string ServerSettings = "settings/server-settings";

    /// <summary>The last move is seen before the panel covers it.</summary>
    const float SecondsBeforeLoss = 2;

    static StateMachine? fsm;

    public static StateMachine FSM => fsm ?? throw new InvalidOperationException("Match3 FSM has not been initialised");

    static Match3Service Match3 => Service.Get<Match3Service>();

    static UIPanelService Panels => Service.Get<UIPanelService>();

    /// <summary>Ends the level, if there is one, and leaves the mode.</summary>
    public static void Leave() => GameFSM.FSM.ChangeState("Splash");

    // Before the other ways out of "Loading".
    [FSMContructor(-1)]
    static void ConstructMatch3FSM(StateMachineConstructor _fsm)
    {
        fsm = new StateMachine("Match3", onExit: _ => State_Match3_OnExit())
            .AddState(new State("PlayLevel", (_, _) => State_PlayLevel_OnEnter(), _ => Match3.CheckGameComplete()))
            .AddState(new State("EndOfRound", (_, _) => Match3.CompleteLevelAsync().Forget()))
            .AddState(new State("OutOfMoves", (_, _) => State_OutOfMoves_OnEnter().Forget()))
            .AddState(new State("Rewards", (_, _) => State_Rewards_OnEnter()))
            .AddState(new State("CheckExitLevel", (_, _) => Panels.Show(UIPanelIds.ExitMatch3), onExit: _ => Panels.Hide(UIPanelIds.ExitMatch3)))
            .AddAsyncState(new AsyncState("LoadLevel", State_LoadLevel_OnLoad), "PlayLevel", transitionName: "Start level")
            .AddAsyncState(new AsyncState("RestartLevel", State_LoadLevel_OnLoad), "PlayLevel", transitionName: "Restarting Level")
            .AddTransition("PlayLevel", "CheckExitLevel", ExitKeyPressed, name: "Exit Level")
            .AddTransition("CheckExitLevel", "PlayLevel", name: "Cancel exit")
            .AddTransition("PlayLevel", "EndOfRound", name: "Level complete")
            .AddTransition("EndOfRound", "OutOfMoves", name: "Out of moves")
            .AddTransition("EndOfRound", "Rewards", name: "Show rewards")
            .AddTransition("OutOfMoves", "RestartLevel", name: "Restart level")
            .AddTransition("Rewards", "LoadLevel", name: "Load next level")
            .SetStartState("LoadLevel");
        _fsm.AddState(fsm)
            .AddTransition("Splash", "Match3", () => Match3TestLevel.Current?.TestLevel is not null, name: "Start Test Level")
            .AddTransition("Loading", "Match3", () => GameFrameworkBootstrapper.FrameworkInitialised && LevelStart.Level is not null, name: "Start Level")
            .AddTransition("Splash", "Match3", name: "Start Level")
            .AddTransition("Match3", "Splash", name: "Exit Level");
    }

    // An open popup and an armed booster come first.
    static bool ExitKeyPressed() =>
        Input.WasPressed(Key.Escape) && Service.Get<Match3BoosterService>().EnabledBooster is null && !Panels.AnyPanelIsActive<UIPanel_Popup>();

    static async Task State_LoadLevel_OnLoad()
    {
        // Until somebody has logged in, the game's own settings hold.
        if (!VeyraServerSettings.SettingsLoaded) VeyraServerSettings.UpdateSettings(await ContentCatalogue.LoadAsync<VeyraServerSettings>(ServerSettings));
        if (LevelStart.Level is { } wanted)
        {
            Match3.Match3Level = wanted;
            Match3.Match3TapControlScheme = LevelStart.UsesTaps;
            LevelStart.Level = null;
        }
        string address = $"level_{Match3.Match3Level}";
        if (Match3TestLevel.Current is { TestLevel: { } test } marker) Match3.CreateLevelBoard(test, (uint)marker.Seed);
        else if (ContentCatalogue.Has<Match3Level>(address)) Match3.CreateLevelBoard(await ContentCatalogue.LoadAsync<Match3Level>(address));
        else
        {
            EngineLog.Warning($"There is no level {Match3.Match3Level}.");
            await Wait.NextFrame();
            Leave();
            return;
        }
        Match3.BoardUI!.AISimulateStrategy = LevelStart.PlaysItself ? AIMoveSearchType.HueristicSearch : null;
        Panels.HideAllExcept(UIPanelIds.Match3Background);
    }

    static void State_PlayLevel_OnEnter()
    {
        if (Match3.IsPlayingLevel) return;
        Panels.Show(UIPanelIds.Match3Background);
        Service.Get<IEnvironmentService>().DeactivateAllEnvironments();
        Panels.Show(UIPanelIds.Match3);
        Match3.PlayLevel();
    }

    static async Task State_OutOfMoves_OnEnter()
    {
        Panels.Hide(UIPanelTags.Match3UI);
        await Wait.Seconds(SecondsBeforeLoss);
        if (FSM.IsInState("OutOfMoves") && GameFSM.FSM.IsInState(FSM)) Panels.Show(UIPanelIds.EORLose);
    }

    static void State_Rewards_OnEnter()
    {
        Panels.Hide(UIPanelTags.Match3UI);
        Panels.Show(UIPanelIds.Rewards);
    }

    static void State_Match3_OnExit()
    {
        Panels.Hide(UIPanelTags.Match3);
        Match3.EndLevel();
    }
}
