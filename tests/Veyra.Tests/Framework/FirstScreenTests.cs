using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests;

public sealed class FirstScreenTests : PlayedGameTest
{
    [Fact]
    public void LeadsIntoTheLevelThatWasReachedAndOnFromThere()
    {
        OpenServer();
        Preferences.SetInt("StandIn_ReachedLevel", 2);
        StartGame();
        Assert.Single(Texts("Level 2"));
        Service.Get<Match3Service>().AutoWin = LevelStart.PlaysItself = true;       // one move is enough
        Click("Play");
        // Whoever closes the window from now on keeps the win.
        StepUntil(() => Preferences.GetInt("StandIn_ReachedLevel") == 3);

        StepUntil(() => Panels.PanelIsActive(UIPanelIds.Rewards), frames: 3600);
        FSM_Match3.Leave();
        StepUntil(() => Panels.PanelIsActive(UIPanelIds.Splash));
        Assert.Single(Texts("Level 3"));
    }
}
