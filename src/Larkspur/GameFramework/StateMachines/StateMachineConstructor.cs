namespace Larkspur.GameFramework;

/// <summary>
/// Collects the states and transitions that the game's modes contribute to one machine. States are referred to by name, so that a
/// mode can lead to a state that another mode adds; names are looked up when the machine is built.
/// </summary>
public sealed class StateMachineConstructor
{
    readonly OrderedDictionary<string, BaseState> states = [];
    readonly List<PendingTransition> transitions = [];
    readonly List<Action<StateMachine>> transitionsOnEvents = [];
    string? startState;

    public StateMachineConstructor AddState(BaseState state)
    {
        if (!states.TryAdd(state.Name, state))
            throw new InvalidOperationException($"State machine already contains a state with name: {state.Name}");
        return this;
    }

    public StateMachineConstructor SetStartState(string stateName)
    {
        startState = stateName;
        return this;
    }

    public StateMachineConstructor AddTransition(
        string from, string to, Func<bool>? condition = null, Func<Task>? onTransitionAsync = null, string? name = null)
    {
        transitions.Add(new(from, to, condition, onTransitionAsync, name));
        return this;
    }

    /// <summary>Adds a transition that is taken in the first update of the source state, unless an earlier one is open.</summary>
    public StateMachineConstructor AddImmediateTransition(
        string from, string to, Func<Task>? onTransitionAsync = null, string? name = null) =>
        AddTransition(from, to, static () => true, onTransitionAsync, name);

    /// <inheritdoc cref="StateMachine.AddTransitionOnEvent{EventType}(string, string, Func{Task}?, string?)"/>
    public StateMachineConstructor AddTransitionOnEvent<EventType>(string from, string to, Func<Task>? onTransitionAsync = null,
        string? name = null) where EventType : struct
    {
        transitionsOnEvents.Add(machine => machine.AddTransitionOnEvent<EventType>(from, to, onTransitionAsync, name));
        return this;
    }

    /// <summary>Builds the machine, without starting it.</summary>
    /// <exception cref="InvalidOperationException">Something refers to a state that nobody added.</exception>
    public StateMachine Construct(string name, StateMachine.StateDelegateOnEnter? onEnter = null,
        StateMachine.StateDelegate? onUpdate = null, StateMachine.StateDelegate? onExit = null)
    {
        var machine = new StateMachine(name, onEnter, onUpdate, onExit);
        foreach (var state in states.Values) machine.AddState(state);
        foreach (var way in transitions)
            machine.AddTransition(way.FromStateName, way.ToStateName, way.Condition, way.OnTransitionAsync, way.TransitionName);
        foreach (var register in transitionsOnEvents) register(machine);
        if (startState != null) machine.SetStartState(startState);
        return machine;
    }

    readonly record struct PendingTransition(string FromStateName, string ToStateName, Func<bool>? Condition, Func<Task>? OnTransitionAsync,
        string? TransitionName);
}
