namespace Larkspur.GameFramework;

// What a machine consists of. Each declaration returns the machine, so that they chain. Nothing is ever removed.
public partial class StateMachine
{
    public StateMachine AddState(BaseState state)
    {
        if (!states.TryAdd(state.Name, state)) throw new InvalidOperationException($"State machine already contains a state with name: {state.Name}");
        state.SetStateMachine(this);
        return this;
    }

    public StateMachine SetStartState(string stateName)
    {
        StartState = Contained(stateName);
        return this;
    }

    /// <param name="condition">Takes the transition by itself, in the first frame in which it holds.</param>
    /// <param name="isEventTriggeredTransition">Keeps it apart for changes that an event triggers.</param>
    public StateMachine AddTransition(string from, string to, Func<bool>? condition = null, Action? onTransition = null, string? name = null, bool isEventTriggeredTransition = false)
    {
        var source = Contained(from);
        Table(isEventTriggeredTransition).Add(source, new(source, Contained(to), condition, onTransition, name));
        return this;
    }

    /// <inheritdoc cref="AddTransition(string, string, Func{bool}?, Action?, string?, bool)"/>
    public StateMachine AddTransition(string from, string to, Func<bool>? condition, Func<Task>? onTransitionAsync, string? name = null, bool isEventTriggeredTransition = false)
    {
        var source = Contained(from);
        Table(isEventTriggeredTransition).Add(source, new(source, Contained(to), condition, onTransitionAsync, name));
        return this;
    }

    /// <inheritdoc cref="AddTransition(string, string, Func{bool}?, Action?, string?, bool)"/>
    public StateMachine AddTransition(BaseState from, BaseState to, Func<bool>? condition = null, Action? onTransition = null, string? name = null, bool isEventTriggeredTransition = false) =>
        AddTransition(from.Name, to.Name, condition, onTransition, name, isEventTriggeredTransition);

    /// <inheritdoc cref="AddTransition(string, string, Func{bool}?, Action?, string?, bool)"/>
    public StateMachine AddTransition(BaseState from, BaseState to, Func<bool>? condition, Func<Task>? onTransitionAsync, string? name = null, bool isEventTriggeredTransition = false) =>
        AddTransition(from.Name, to.Name, condition, onTransitionAsync, name, isEventTriggeredTransition);

    /// <summary>Adds a state that goes on to <paramref name="next"/> once its entry work has finished.</summary>
    public StateMachine AddAsyncState(AsyncState asyncState, string next, Action? onTransition = null, string? transitionName = null)
    {
        var nextState = Contained(next);
        AddState(asyncState);
        asyncState.transitionOnComplete = nextState;
        return AddTransition(asyncState.Name, next, null, onTransition, transitionName);
    }

    /// <inheritdoc cref="AddAsyncState(AsyncState, string, Action?, string?)"/>
    public StateMachine AddAsyncState(AsyncState asyncState, BaseState next, Action? onTransition = null, string? transitionName = null) =>
        AddAsyncState(asyncState, next.Name, onTransition, transitionName);

    /// <summary>Declares a way to a state from all others. There is one at most.</summary>
    public StateMachine AddGlobalTransition(BaseState to, Func<bool>? condition = null, Action? onTransition = null, string? name = null, bool isEventTriggeredTransition = false)
    {
        if (!Table(isEventTriggeredTransition).AddGlobal(new(null, Contained(to.Name), condition, onTransition, name)))
            throw new InvalidOperationException($"A global transition has already been defined for state: {to.Name}");
        return this;
    }

    /// <summary>Moves from one state to another when a record of this type is fired while the first is active; the record becomes the payload.</summary>
    public StateMachine AddTransitionOnEvent<EventType>(string from, string to, Func<Task>? onTransitionAsync = null, string? name = null) where EventType : struct
    {
        var source = Contained(from);
        var listener = new EventTransitionListener<EventType>(this, Contained(to));
        source.Entered += listener.Listen;
        source.Exited += listener.StopListening;
        return AddTransition(from, to, null, onTransitionAsync, name, isEventTriggeredTransition: true);
    }

    /// <inheritdoc cref="AddTransitionOnEvent{EventType}(string, string, Func{Task}?, string?)"/>
    public StateMachine AddTransitionOnEvent<EventType>(BaseState from, BaseState to, Func<Task>? onTransitionAsync = null, string? name = null) where EventType : struct =>
        AddTransitionOnEvent<EventType>(from.Name, to.Name, onTransitionAsync, name);

    TransitionTable Table(bool eventTriggered) => eventTriggered ? eventTransitions : transitions;

    BaseState Contained(string stateName) =>
        states.TryGetValue(stateName, out var state) ? state : throw new InvalidOperationException($"State machine does not contain state: {stateName}");
}
