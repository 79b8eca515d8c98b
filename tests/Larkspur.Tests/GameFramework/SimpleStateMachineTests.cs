using Larkspur.GameFramework;

namespace Larkspur.Tests.GameFramework;

public sealed class SimpleStateMachineTests : LarkspurTest
{
    enum Phase { Idle, Moving, Resting, Unknown }

    readonly List<string> calls = [];
    readonly Dictionary<Phase, SimpleState> states;

    public SimpleStateMachineTests()
    {
        SimpleState Told(string name) => new(_ => calls.Add($"+{name}"), _ => calls.Add(name), _ => calls.Add($"-{name}"));
        var moving = Told("moving");
        states = new() { [Phase.Idle] = Told("idle"), [Phase.Moving] = moving, [Phase.Resting] = moving };
    }

    [Fact]
    public void Changing_to_the_current_state_does_nothing_unless_allowed()
    {
        var machine = new EnumDirectedStateMachine<Phase>(states);
        machine.ChangeState(Phase.Idle);                            // the zero value counts as current already
        Assert.Null(machine.CurrentState);
        machine.ChangeState(Phase.Idle, canTransitionToSelf: true);
        machine.ChangeState(Phase.Moving);
        machine.ChangeState(Phase.Resting);                         // the same state by another name
        Assert.Equal(Phase.Resting, machine.CurrentEnumState);
        Assert.Equal(["+idle", "-idle", "+moving"], calls);
    }

    [Fact]
    public void Time_in_a_state_adds_up_over_updates_and_restarts_with_the_next_state()
    {
        var machine = new EnumDirectedStateMachine<Phase>(Phase.Idle, states);
        Step(seconds: 0.5f);
        machine.Update();
        machine.Update();
        Assert.Equal(1, machine.TimeSpentInCurrentState);
        machine.ChangeState(Phase.Moving);
        Assert.Equal(0, machine.TimeSpentInCurrentState);
    }

    [Fact]
    public void Changing_to_an_undefined_state_is_reported_and_keeps_the_current_one()
    {
        var machine = new EnumDirectedStateMachine<Phase>(Phase.Moving, states);
        machine.ChangeState(Phase.Unknown);
        Assert.Equal("Tried to switch to state [Unknown]. But this state is undefined. Remaining in state [Moving].",
            Assert.Single(Log).Message);
        Assert.Equal(Phase.Moving, machine.CurrentEnumState);
    }
}
