using Engine;

namespace Larkspur.GameFramework;

/// <summary>A flat machine for the phases of one screen or component. Its owner changes the state and updates it each frame.</summary>
public class SimpleStateMachine
{
    public SimpleStateMachine(SimpleState initialState) => ChangeState(initialState);

    protected SimpleStateMachine() { }

    public SimpleState? CurrentState { get; private set; }
    public SimpleState? PreviousState { get; private set; }

    /// <summary>Game seconds, summed up by <see cref="Update"/>.</summary>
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
