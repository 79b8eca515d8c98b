using Engine;

namespace Larkspur.GameFramework;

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
