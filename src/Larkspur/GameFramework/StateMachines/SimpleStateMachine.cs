using Engine;

namespace Larkspur.GameFramework;

/// <summary>A flat machine for the phases of one screen or component. Its owner changes the state and updates it each frame.</summary>
public class SimpleStateMachine
{
    public SimpleStateMachine(SimpleState initialState) => ChangeState(initialState);

    protected SimpleStateMachine() { }

    public SimpleState? CurrentState { get; private set; }
    public SimpleState? PreviousState { get; private set; }

    /// <summary>In game seconds, accumulated by <see cref="Update"/>.</summary>
    public float TimeSpentInCurrentState { get; private set; }

    /// <summary>Makes the new state current, then runs the old one's exit and the new one's enter callback.</summary>
    public void ChangeState(SimpleState state, bool canTransitionToSelf = true)
    {
        if (!CanTransitionToState(state, canTransitionToSelf)) return;
        PreviousState = CurrentState;
        CurrentState = state;
        TimeSpentInCurrentState = 0;
        PreviousState?.Exit?.Invoke(this);
        CurrentState?.Enter?.Invoke(this);      // the exit callback may have changed it again
    }

    public void Update()
    {
        TimeSpentInCurrentState += Clock.DeltaTime;
        CurrentState?.Update?.Invoke(this);
    }

    protected bool CanTransitionToState(SimpleState state, bool canTransitionToSelf = true) => canTransitionToSelf || state != CurrentState;
}

/// <summary>One phase of a <see cref="SimpleStateMachine"/>; each callback receives the machine.</summary>
public sealed class SimpleState(
    Action<SimpleStateMachine>? enter = null,
    Action<SimpleStateMachine>? update = null,
    Action<SimpleStateMachine>? exit = null)
{
    public Action<SimpleStateMachine>? Enter { get; } = enter;
    public Action<SimpleStateMachine>? Update { get; } = update;
    public Action<SimpleStateMachine>? Exit { get; } = exit;
}

/// <summary>A <see cref="SimpleStateMachine"/> whose states are named by the values of an enumeration.</summary>
public sealed class EnumDirectedStateMachine<E> : SimpleStateMachine where E : struct, Enum
{
    readonly IReadOnlyDictionary<E, SimpleState> enumValToState;

    public EnumDirectedStateMachine(E initialState, IReadOnlyDictionary<E, SimpleState> states) : this(states)
    {
        CurrentEnumState = initialState;
        ChangeState(initialState, canTransitionToSelf: true);
    }

    /// <summary>Starts without a current state, although <see cref="CurrentEnumState"/> has the zero value.</summary>
    public EnumDirectedStateMachine(IReadOnlyDictionary<E, SimpleState> states) => enumValToState = states;

    public E CurrentEnumState { get; private set; }

    public void ChangeState(E value, bool canTransitionToSelf = false)
    {
        if (!canTransitionToSelf && EqualityComparer<E>.Default.Equals(CurrentEnumState, value)) return;
        if (!enumValToState.TryGetValue(value, out var state))
        {
            EngineLog.Error($"Tried to switch to state [{value}]. But this state is undefined. Remaining in state [{CurrentEnumState}].");
            return;
        }
        CurrentEnumState = value;
        ChangeState(state, canTransitionToSelf);
    }
}
