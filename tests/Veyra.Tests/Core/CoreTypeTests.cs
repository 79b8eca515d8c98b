using Larkspur.Analytics;
using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Tests.Core;

public sealed class CoreTypeTests : PlayedGameTest
{
    [Fact]
    public void The_log_can_be_brought_down_to_what_players_need()
    {
        StartGame();
        AnalyticsOverrides.Instance!.logSuccessfulAnalyticsEvents = true;
        GameFrameworkBootstrapper.Instance!.GameSettings!.FSMVerboseLogging = true;
        GameFSM.FSM.SetLogLevel(LogLevel.Verbose);
        LoggingSettings.DisableVerboseLogging();
        Log.Clear();
        Larkspur.Logging.Log.Debug("unheard");
        Larkspur.Logging.Log.Info("heard");
        Step(3);
        Assert.Equal(["Info: heard"], Log.Select(line => line.Message));
        Assert.False(AnalyticsOverrides.Instance.logSuccessfulAnalyticsEvents
            || GameFrameworkBootstrapper.Instance.GameSettings.FSMVerboseLogging);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void A_state_can_do_its_work_behind_a_transition(bool showsTransition)
    {
        StartGame();
        int done = 0;
        var machine = new StateMachine("Test");
        machine.AddState(
            new LoadingAsyncState("Load", () => { done++; return Task.CompletedTask; }, LoadingTransitionId.Other, showsTransition));
        machine.ChangeState("Load");
        Assert.Equal(showsTransition ? 0 : 1, done);
        StepUntil(() => done == 1);
        Assert.Equal(showsTransition, Service.Get<ILoadingTransitionService>().IsCovering);
    }

    [Fact]
    public void Rooms_count_from_0_and_their_levels_from_1()
    {
        Assert.Equal((1, 0), ((int)new EnvironmentIndex(0).ToLevel(), (int)new EnvironmentLevel(1).ToIndex()));
        Assert.Equal("-1", new EnvironmentLevel(0).ToIndex().ToString());
    }
}
