using Engine;

namespace Larkspur.GameFramework;

/// <summary>
/// A hierarchical state machine: a machine is itself a state, and can be part of another. It changes state when a declared
/// transition's condition holds, which is checked once a frame, or explicitly, which needs a declared transition but ignores its
/// condition. Conditions higher in the tree are checked first; if one holds, the step ends for all machines below.
/// </summary>
public class StateMachine(
    string name,
    StateMachine.StateDelegateOnEnter? onEnter = null,
    StateMachine.StateDelegate? onUpdate = null,
    StateMachine.StateDelegate? onExit = null) : BaseState(name)
{
    /// <param name="machine">The machine that holds the state.</param>
    public delegate void StateDelegate(StateMachine machine);

    /// <inheritdoc cref="StateDelegate"/>
    public delegate void StateDelegateOnEnter(StateMachine machine, object? payload);

    readonly OrderedDictionary<string, BaseState> states = [];
    readonly TransitionTable transitions = new(), eventTransitions = new();
    LogLevel logLevel;

    public BaseState? CurrentState { get; private set; }
    public BaseState? PreviousState { get; private set; }
    public BaseState? StartState { get; private set; }

    /// <summary>Raised after every switch, with the state that is current by then.</summary>
    public event Action<BaseState>? OnStateEntered;

    /// <summary>In the order in which they were added.</summary>
    public IEnumerable<BaseState> States => states.Values;

    /// <summary>The current state and those within it, such as "HubWorld.MainMenu"; "&lt;None&gt;" if there is none.</summary>
    public string CurrentStatePath => CurrentState switch
    {
        null => "<None>",
        StateMachine machine => $"{machine.Name}.{machine.CurrentStatePath}",
        var state => state.Name,
    };

    public bool IsInState(string stateName) => CurrentState?.Name == stateName;

    public bool IsInState(BaseState state) => CurrentState == state;

    public void StartStateMachine(object? payload = null)
    {
        if (StartState is null) throw new InvalidOperationException("No start state set on state machine");
        if (IsVerbose) Log("Start");
        SwitchToState(StartState, payload);
    }

    /// <summary>Leaves the current state, but <see cref="CurrentState"/> still returns it.</summary>
    public void StopStateMachine()
    {
        if (IsVerbose) Log("Stop");
        CurrentState?.Exit();
    }

    /// <summary>One step: takes the first transition whose condition holds, or else updates the current state.</summary>
    public void UpdateStateMachine()
    {
        if (CurrentState is null) return;
        if (transitions.TryFindOpenGlobal(CurrentState, out var global))
        {
            if (IsVerbose) Log($"Triggering global transition '{global.Name}' from condition");
            global.OnTransition?.Invoke();
            SwitchToState(global.To, null);
        }
        else if (transitions.TryFindOpen(CurrentState, out var open)) Take(open);
        else CurrentState.OnUpdate();
    }

    // A separate function, because the update would otherwise allocate the closure each frame.
    void Take(Transition open)
    {
        if (IsVerbose) Log($"Triggering transition '{open.Name}' from condition");
        open.InvokeOnTransition(() => SwitchToState(open.To, null));
    }

    void SwitchToState(BaseState state, object? payload)
    {
        if (IsVerbose) Log($"Switch from state '{CurrentState?.Name ?? "<None>"}' to '{state.Name}'");
        if (CurrentState is { } left)
        {
            left.Exit();
            PreviousState = left;
        }
        CurrentState = state;
        state.Enter(payload);
        OnStateEntered?.Invoke(CurrentState);
    }

    protected internal override void OnEnter(object? payload)
    {
        onEnter?.Invoke(StateMachine, payload);
        StartStateMachine(payload);
    }

    protected internal override void OnUpdate()
    {
        onUpdate?.Invoke(StateMachine);
        UpdateStateMachine();
    }

    protected internal override void OnExit()
    {
        onExit?.Invoke(StateMachine);
        StopStateMachine();
    }

    protected internal override void SetStateMachine(StateMachine machine)
    {
        base.SetStateMachine(machine);
        SetLogLevel(machine.logLevel);
    }

    public void SetLogLevel(LogLevel level, bool recursive = true)
    {
        logLevel = level;
        if (!recursive) return;
        foreach (var state in states.Values) (state as StateMachine)?.SetLogLevel(level);
    }

    bool IsVerbose => logLevel == LogLevel.Verbose;

    void Log(string step) => EngineLog.Info($"FSM {Name}@ {step}");

    // Explicit changes. Without a current state, the first change enters its target directly.

    /// <summary>Runs the callbacks of all transitions declared from the current state to the target, then switches.</summary>
    /// <param name="eventTrigger">Uses only transitions that were declared as triggered by events.</param>
    /// <exception cref="InvalidOperationException">None is declared, or one has an asynchronous callback.</exception>
    public void ChangeState(BaseState target, object? payload = null, bool eventTrigger = false)
    {
        if (CurrentState is { } from && !TakeGlobal(target, eventTrigger))
        {
            foreach (var transition in Declared(from, target, eventTrigger))
            {
                LogChange(transition);
                if (transition.OnTransitionAsync != null)
                    throw new InvalidOperationException($"Transition callback from state {from.Name} to {target.Name} has an async "
                        + "transition but the non-async 'ChangeState' method was called");
                transition.OnTransition?.Invoke();
            }
        }
        SwitchToState(target, payload);
    }

    public void ChangeState(string stateName, object? payload = null, bool eventTrigger = false) =>
        ChangeState(Named(stateName), payload, eventTrigger);

    /// <summary>Like <see cref="ChangeState(BaseState, object?, bool)"/>, but awaits asynchronous callbacks, one after another.</summary>
    public async Task ChangeStateAsync(BaseState target, object? payload = null, bool eventTrigger = false)
    {
        if (CurrentState is { } from && !TakeGlobal(target, eventTrigger))
        {
            foreach (var transition in Declared(from, target, eventTrigger))
            {
                LogChange(transition);
                await transition.WaitInvokeOnTransition();
            }
        }
        SwitchToState(target, payload);
    }

    public Task ChangeStateAsync(string stateName, object? payload = null, bool eventTrigger = false) =>
        ChangeStateAsync(Named(stateName), payload, eventTrigger);

    public async Task ReturnToPreviousStateAsync()
    {
        if (PreviousState != null) await ChangeStateAsync(PreviousState);
        else EngineLog.Warning($"FSM {Name}@ Tried returning to the Previous State. However, no Previous State has been assigned.");
    }

    public void ReturnToPreviousState() => ReturnToPreviousStateAsync().Forget();

    /// <summary>Completes when <paramref name="state"/> is the current state.</summary>
    public Task WaitEnterStateAsync(BaseState state) => Wait.Until(() => CurrentState == state).AsTask();

    public Task WaitEnterStateAsync(string stateName) => WaitEnterStateAsync(Named(stateName));

    bool TakeGlobal(BaseState target, bool eventTrigger)
    {
        if (!Table(eventTrigger).TryGetGlobal(target, out var transition)) return false;
        if (IsVerbose) Log($"Change state with global transition '{transition.Name}'");
        transition.OnTransition?.Invoke();
        return true;
    }

    List<Transition> Declared(BaseState from, BaseState to, bool eventTrigger)
    {
        var declared = Table(eventTrigger).Between(from, to);
        return declared.Count > 0
            ? declared
            : throw new InvalidOperationException($"No transition defined for state '{from.Name}' to '{to.Name}'");
    }

    void LogChange(Transition transition)
    {
        if (IsVerbose) Log($"Change state with transition '{transition.Name}'");
    }

    BaseState Named(string stateName) =>
        states.GetValueOrDefault(stateName) ?? throw new InvalidOperationException($"No state found with name '{stateName}'");

    // Declaring states and transitions. Each call returns the machine, so that calls can be chained. Nothing is ever removed.

    public StateMachine AddState(BaseState state)
    {
        if (!states.TryAdd(state.Name, state))
            throw new InvalidOperationException($"State machine already contains a state with name: {state.Name}");
        state.SetStateMachine(this);
        return this;
    }

    public StateMachine SetStartState(string stateName)
    {
        StartState = Contained(stateName);
        return this;
    }

    /// <param name="condition">Triggers the transition in the first frame in which it holds.</param>
    /// <param name="isEventTriggeredTransition">Reserves the transition for changes that an event triggers.</param>
    public StateMachine AddTransition(string from, string to, Func<bool>? condition = null, Action? onTransition = null,
        string? name = null, bool isEventTriggeredTransition = false)
    {
        var source = Contained(from);
        Table(isEventTriggeredTransition).Add(source, new(source, Contained(to), condition, onTransition, name));
        return this;
    }

    /// <inheritdoc cref="AddTransition(string, string, Func{bool}?, Action?, string?, bool)"/>
    public StateMachine AddTransition(string from, string to, Func<bool>? condition, Func<Task>? onTransitionAsync, string? name = null,
        bool isEventTriggeredTransition = false)
    {
        var source = Contained(from);
        Table(isEventTriggeredTransition).Add(source, new(source, Contained(to), condition, onTransitionAsync, name));
        return this;
    }

    /// <inheritdoc cref="AddTransition(string, string, Func{bool}?, Action?, string?, bool)"/>
    public StateMachine AddTransition(BaseState from, BaseState to, Func<bool>? condition = null, Action? onTransition = null,
        string? name = null, bool isEventTriggeredTransition = false) =>
        AddTransition(from.Name, to.Name, condition, onTransition, name, isEventTriggeredTransition);

    /// <inheritdoc cref="AddTransition(string, string, Func{bool}?, Action?, string?, bool)"/>
    public StateMachine AddTransition(BaseState from, BaseState to, Func<bool>? condition, Func<Task>? onTransitionAsync,
        string? name = null, bool isEventTriggeredTransition = false) =>
        AddTransition(from.Name, to.Name, condition, onTransitionAsync, name, isEventTriggeredTransition);

    /// <summary>Adds a state that moves on to <paramref name="next"/> once its task has finished.</summary>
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

    /// <summary>Declares a transition to a state from all others. Each state can have only one.</summary>
    public StateMachine AddGlobalTransition(BaseState to, Func<bool>? condition = null, Action? onTransition = null, string? name = null,
        bool isEventTriggeredTransition = false)
    {
        if (!Table(isEventTriggeredTransition).AddGlobal(new(null, Contained(to.Name), condition, onTransition, name)))
            throw new InvalidOperationException($"A global transition has already been defined for state: {to.Name}");
        return this;
    }

    /// <summary>
    /// Moves from one state to another when a record of this type is fired while the first is active; the record becomes the payload.
    /// </summary>
    public StateMachine AddTransitionOnEvent<EventType>(string from, string to, Func<Task>? onTransitionAsync = null,
        string? name = null) where EventType : struct
    {
        var source = Contained(from);
        var listener = new EventTransitionListener<EventType>(this, Contained(to));
        source.Entered += listener.Listen;
        source.Exited += listener.StopListening;
        return AddTransition(from, to, null, onTransitionAsync, name, isEventTriggeredTransition: true);
    }

    /// <inheritdoc cref="AddTransitionOnEvent{EventType}(string, string, Func{Task}?, string?)"/>
    public StateMachine AddTransitionOnEvent<EventType>(BaseState from, BaseState to, Func<Task>? onTransitionAsync = null,
        string? name = null) where EventType : struct =>
        AddTransitionOnEvent<EventType>(from.Name, to.Name, onTransitionAsync, name);

    TransitionTable Table(bool eventTriggered) => eventTriggered ? eventTransitions : transitions;

    BaseState Contained(string stateName) =>
        states.TryGetValue(stateName, out var state)
            ? state
            : throw new InvalidOperationException($"State machine does not contain state: {stateName}");
}
