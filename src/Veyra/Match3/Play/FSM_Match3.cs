using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.Match3;

/// <summary>The mode in which levels are played, one after the other.</summary>
static class FSM_Match3
{
    const string Screen = "match3/level-screen", ServerSettings = "settings/server-settings";

    // Before the other ways out of "Loading".
    [FSMContructor(-1)]
    static void Construct(StateMachineConstructor _fsm) => _fsm
        .AddState(new State("Match3", (_, _) => PlayLevels().Forget()))
        .AddTransition("Loading", "Match3", () => GameFrameworkBootstrapper.FrameworkInitialised && LevelStart.Level is not null, name: "Start Level");

    static async Task PlayLevels()
    {
        // Until somebody has logged in, the game's own settings hold.
        if (!VeyraServerSettings.SettingsLoaded) VeyraServerSettings.UpdateSettings(await ContentCatalogue.LoadAsync<VeyraServerSettings>(ServerSettings));
        var service = Service.Get<Match3Service>();
        service.Match3Level = LevelStart.Level ?? 1;
        service.Match3TapControlScheme = LevelStart.UsesTaps;
        Service.Get<UIPanelService>().HideAll();
        while (!GameLoop.IsQuitting)
        {
            var level = await ContentCatalogue.LoadAsync<Match3Level>($"level_{service.Match3Level}");
            service.CreateLevelBoard(level);
            service.BoardUI!.AISimulateStrategy = LevelStart.PlaysItself ? AIMoveSearchType.HueristicSearch : null;
            var screen = await ContentCatalogue.InstantiateAsync(Screen);
            screen.GetComponentInChildren<LevelScreen>()!.Show(service);
            bool isWon = await service.PlayLevel();
            await ShowResult(isWon);
            service.EndLevel();
            EngineObject.Destroy(screen);
            if (isWon) service.Match3Level++;
        }
    }

    static Task ShowResult(bool isWon) => Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupDefault)
        .SetTitle(new LocID(isWon ? "LevelWonTitle" : "LevelLostTitle"))
        .SetBodyText(new LocID(isWon ? "LevelWonBody" : "LevelLostBody"))
        .ShowPopupAsync();
}
