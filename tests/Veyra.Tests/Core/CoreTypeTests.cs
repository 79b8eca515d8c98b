using Larkspur.Analytics;
using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Tests.Core;

public sealed class CoreTypeTests : PlayedGameTest
{
    [Fact]
    public void Disabling_verbose_logging_silences_debug_messages()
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
    public void A_loading_state_works_behind_a_transition_if_it_shows_one(bool showsTransition)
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
    public void Room_indices_start_at_0_and_room_levels_at_1()
    {
        Assert.Equal((1, 0), ((int)new EnvironmentIndex(0).ToLevel(), (int)new EnvironmentLevel(1).ToIndex()));
        Assert.Equal("-1", new EnvironmentLevel(0).ToIndex().ToString());
    }
}
