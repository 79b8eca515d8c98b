using Engine;
using Larkspur.Events;
using Larkspur.GameFramework;

namespace Larkspur.Tests.GameFramework;

public sealed class StateMachineTests : LarkspurTest
{
    record struct Next(int Level);

    readonly List<string> calls = [];

    /// <summary>A state that writes "+name" on entry, "name" at each update and "-name" on exit.</summary>
    State Told(string name) => new(name,
        (_, payload) => calls.Add($"+{name}{payload}"), _ => calls.Add(name), _ => calls.Add($"-{name}"));

    StateMachine Machine(string name, params string[] states)
    {
        var machine = new StateMachine(name);
        foreach (var state in states) machine.AddState(Told(state));
        return machine.SetStartState(states[0]);
    }

    string Calls()
    {
        var text = string.Join(" ", calls);
        calls.Clear();
        return text;
    }

    [Fact]
    public void An_outer_transition_is_taken_first_and_skips_the_update_of_nested_machines()
    {
        bool leave = false;
        var inner = Machine("Hub", "Menu", "Goals").AddTransition("Menu", "Goals", () => leave);
        var root = new StateMachine("Root").AddState(inner).AddState(Told("Match")).SetStartState("Hub")
            .AddTransition("Hub", "Match").AddTransition("Hub", "Match", () => leave, () => calls.Add("way"));
        root.StartStateMachine(7);
        root.UpdateStateMachine();
        Assert.Equal("Hub.Menu", root.CurrentStatePath);
        leave = true;
        root.UpdateStateMachine();
        root.UpdateStateMachine();
        Assert.Equal("+Menu7 Menu way -Menu +Match Match", Calls());
        Assert.Equal((inner, "Match"), (root.PreviousState, root.CurrentStatePath));
    }

    [Fact]
    public void An_explicit_state_change_runs_every_transition_callback_and_switches_once()
    {
        var machine = Machine("M", "A", "B")
            .AddTransition("A", "B", () => false, () => calls.Add("1"))
            .AddTransition("A", "B", null, async () => { await Wait.NextFrame(); calls.Add("2"); })
            .AddTransition("A", "B", null, () => calls.Add("3"));
        machine.StartStateMachine();
        var error = Assert.Throws<InvalidOperationException>(() => machine.ChangeState("B"));
        Assert.Equal("Transition callback from state A to B has an async transition but the non-async 'ChangeState' method was called",
            error.Message);
        Assert.Equal("+A 1", Calls());
        var change = machine.ChangeStateAsync("B", "!");
        Assert.Equal("1", Calls());
        Step(2);
        Assert.True(change.IsCompletedSuccessfully);
        Assert.Equal("2 3 -A +B!", Calls());
    }

    [Fact]
    public void Misusing_a_state_machine_throws_an_error_with_a_clear_message()
    {
        var machine = Machine("M", "A", "B");
        machine.StartStateMachine();
        (Action Call, string Message)[] faults =
        [
            (() => machine.ChangeState("B"), "No transition defined for state 'A' to 'B'"),
            (() => machine.ChangeState("X"), "No state found with name 'X'"),
            (() => machine.ChangeStateAsync("X"), "No state found with name 'X'"),
            (() => machine.WaitEnterStateAsync("X"), "No state found with name 'X'"),
            (() => machine.AddState(Told("A")), "State machine already contains a state with name: A"),
            (() => machine.SetStartState("X"), "State machine does not contain state: X"),
            (() => machine.AddTransition("A", "X"), "State machine does not contain state: X"),
            (() => machine.AddAsyncState(new("W", null), "X"), "State machine does not contain state: X"),
            (() => machine.AddGlobalTransition(machine.CurrentState!).AddGlobalTransition(machine.CurrentState!),
                "A global transition has already been defined for state: A"),
            (() => new StateMachine("N").AddState(machine.CurrentState!),
                "State A has been added to multiple state machines (M and N), this is not allowed"),
            (() => new StateMachine("N").StartStateMachine(), "No start state set on state machine"),
            (() => _ = new State("S").StateMachine, "State machine has not been set on this state"),
            (() => new StateMachineConstructor().AddState(Told("A")).AddState(Told("A")),
                "State machine already contains a state with name: A"),
            (() => new StateMachineConstructor().AddState(Told("A")).AddImmediateTransition("A", "X").Construct("N"),
                "State machine does not contain state: X"),
            (() => new StateMachineConstructor().AddState(Told("A")).AddTransitionOnEvent<Next>("X", "A").Construct("N"),
                "State machine does not contain state: X"),
        ];
        foreach (var (call, message) in faults) Assert.Equal(message, Assert.Throws<InvalidOperationException>(call).Message);
    }

    [Fact]
    public void A_global_transition_works_from_any_state_and_re_enters_its_target_only_explicitly()
    {
        bool isOpen = false;
        var machine = Machine("M", "A", "B");
        machine.AddGlobalTransition(machine.States.Last(), () => isOpen, () => calls.Add("way"), "Anywhere");
        machine.StartStateMachine();
        isOpen = true;
        machine.UpdateStateMachine();
        machine.UpdateStateMachine();
        Assert.Equal("+A way -A +B B", Calls());
        machine.ChangeState("B");
        Assert.Equal("way -B +B", Calls());
    }

    [Fact]
    public void A_failing_transition_callback_is_logged_and_the_state_stays_the_same()
    {
        var machine = Machine("M", "A", "B").AddTransition("A", "B", () => true, () => throw new FormatException("No way"));
        machine.StartStateMachine();
        machine.UpdateStateMachine();
        Assert.Equal("A", machine.CurrentStatePath);
        Assert.Contains(Log, line => line.Message.Contains("No way"));
    }

    [Fact]
    public void An_async_state_moves_on_at_the_first_update_after_its_own_work_ends()
    {
        var work = new List<TaskCompletionSource>();
        var machine = Machine("M", "A", "B").AddTransition("B", "A");
        machine.AddAsyncState(new("Loading", () => { work.Add(new()); return work[^1].Task; }), "B").AddTransition("A",
            "Loading").AddTransition("Loading", "A");
        machine.StartStateMachine();
        machine.ChangeState("Loading");
        machine.ChangeState("A");
        machine.ChangeState("Loading");
        work[0].SetResult();                // the first entry's work doesn't complete the second entry
        Step();
        machine.UpdateStateMachine();
        Assert.Equal("Loading", machine.CurrentStatePath);
        work[1].SetResult();
        Step();
        Assert.Equal("Loading", machine.CurrentStatePath);
        machine.UpdateStateMachine();
        Assert.Equal("B", machine.CurrentStatePath);
    }

    [Fact]
    public void Code_can_wait_for_a_state_and_return_to_the_previous_one()
    {
        var machine = Machine("M", "A", "B").AddTransition("A", "B").AddTransition("B", "A");
        machine.StartStateMachine();
        machine.ReturnToPreviousState();
        Assert.Equal("FSM M@ Tried returning to the Previous State. However, no Previous State has been assigned.",
            Assert.Single(Log).Message);
        var wait = machine.WaitEnterStateAsync("B");
        Step();
        Assert.False(wait.IsCompleted);
        machine.ChangeState("B");
        Step();
        Assert.True(wait.IsCompleted);
        machine.ReturnToPreviousState();
        Assert.True(machine.IsInState("A"));
    }

    [Fact]
    public void An_event_triggers_only_one_transition_and_only_from_the_active_state()
    {
        var machine = new StateMachineConstructor().AddState(Told("A")).AddState(Told("B")).AddState(Told("C")).SetStartState("A")
            .AddTransitionOnEvent<Next>("A", "B").AddTransitionOnEvent<Next>("B", "C").AddTransitionOnEvent<Next>("C", "C").Construct("M");
        EventManager.Fire(this, new Next(0));
        machine.StartStateMachine();
        Assert.Throws<InvalidOperationException>(() => machine.ChangeState("B"));
        EventManager.Fire(this, new Next(1));
        Assert.Equal("B", machine.CurrentStatePath);
        EventManager.Fire(this, new Next(2));
        EventManager.Fire(this, new Next(3));
        Assert.Equal($"+A -A +B{new Next(1)} -B +C{new Next(2)} -C +C{new Next(3)}", Calls());
    }

    [Fact]
    public void A_state_machine_and_its_nested_machines_log_every_step_at_verbose_level()
    {
        var inner = Machine("Hub", "Menu", "Goals").AddTransition("Menu", "Goals", null, (Action?)null, "Open");
        var root = new StateMachine("Root").AddState(inner).SetStartState("Hub");
        root.SetLogLevel(LogLevel.Verbose);
        root.StartStateMachine();
        inner.ChangeState("Goals");
        Assert.Equal(
        [
            "FSM Root@ Start", "FSM Root@ Switch from state '<None>' to 'Hub'",
            "FSM Hub@ Start", "FSM Hub@ Switch from state '<None>' to 'Menu'",
            "FSM Hub@ Change state with transition 'Open'", "FSM Hub@ Switch from state 'Menu' to 'Goals'",
        ], Log.Select(line => line.Message));
    }

    [Fact]
    public void An_idle_state_machine_allocates_nothing()
    {
        var inner = new StateMachine("Hub").AddState(new State("Menu")).AddState(new State("Goals")).SetStartState("Menu")
            .AddTransition("Menu", "Goals", () => false);
        var root = new StateMachine("Root").AddState(inner).SetStartState("Hub").AddTransition("Hub", "Hub", () => false);
        root.StartStateMachine();
        root.UpdateStateMachine();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++) root.UpdateStateMachine();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
