using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests;

public sealed class FirstScreenTests : PlayedGameTest
{
    [Fact]
    public void LeadsIntoTheLevelThatWasReachedAndOnFromThere()
    {
        Preferences.SetInt("StandIn_ReachedLevel", 2);
        StartGame();
        Assert.Single(Texts("Level 2"));
        Click("Play");
        StepUntil(() => Service.Get<Match3Service>().IsPlayingLevel);

        Service.Get<Match3Service>().Match3Level = 3;       // as after a win
        FSM_Match3.Leave();
        StepUntil(() => Panels.PanelIsActive(UIPanelIds.Splash));
        Assert.Single(Texts("Level 3"));
    }
}
