using Engine;
using Larkspur.GameFramework;

namespace Larkspur.Tests.GameFramework;

public sealed class RootMachineTests : LarkspurTest
{
    static bool fails;

    static class Z
    {
        [FSMContructor(-1)] static void First(StateMachineConstructor fsm) => fsm.AddState(new State("First"));
    }

    static class B
    {
        [FSMContructor] static StateMachineConstructor Third(StateMachineConstructor fsm) => fsm.AddState(new State("Third"));
        [FSMContructor] static void Fourth(StateMachineConstructor fsm) =>
            fsm.AddState(fails ? throw new FormatException("No state") : new State("Fourth"));
    }

    static class A
    {
        [FSMContructor] static void Second(StateMachineConstructor fsm) => fsm.AddState(new State("Second"));
    }

    static StateMachine Build()
    {
        var settings = SettingsAsset.Create<GameSettings>();
        return GameFrameworkBootstrapper.ConstructFSM(settings, new(settings, injectStaticDependencies: false)).Construct("Root");
    }

    [Fact]
    public void Game_modes_add_their_states_by_order_and_then_by_class_name()
    {
        fails = false;
        var root = Build();
        Assert.Equal(["First", "Second", "Third", "Fourth"], root.States.Select(s => s.Name));
        Assert.True(GameFrameworkBootstrapper.HasStates(root, ["Third", "First"]));
        Assert.False(GameFrameworkBootstrapper.HasStates(root, ["Third", "Fifth"]));
    }

    [Fact]
    public void A_game_mode_that_fails_to_add_its_states_is_named_in_the_log()
    {
        fails = true;
        Assert.Equal("No state", Assert.Throws<FormatException>(Build).Message);
        Assert.Contains(Log, line => line.Message == "GameFrameworkBootstrapper@ Invalid state machine constructor method detected: "
            + "Fourth, must have single parameter of type StateMachineConstructor");
    }
}
