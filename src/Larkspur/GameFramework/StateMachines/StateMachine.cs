using Engine;

namespace Larkspur.GameFramework;

/// <summary>
/// A tree of states: a machine is itself a state and can stand in another machine. It moves by the conditions of its declared
/// transitions, looked at once a frame, and by explicit changes, which need a declared transition but ask no condition.
/// Conditions higher in the tree go first; one that holds ends the step for all below.
/// </summary>
public partial class StateMachine(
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

    /// <summary>The current state and those within it, for instance "HubWorld.MainMenu"; "&lt;None&gt;" where there is none.</summary>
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

    /// <summary>Leaves the current state, which stays named as the current one.</summary>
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

    // Apart from the update, which would otherwise allocate the closure each frame.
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
}
