namespace Larkspur.GameFramework;

/// <summary>A state of a <see cref="StateMachine"/>, found by its name, which is unique within its machine.</summary>
public abstract class BaseState(string name)
{
    StateMachine? stateMachine;

    public string Name { get; } = name;

    /// <summary>Raised on every entry, before the state's own <see cref="OnEnter"/>.</summary>
    public event Action? Entered;

    /// <summary>Raised on every exit, before the state's own <see cref="OnExit"/>.</summary>
    public event Action? Exited;

    /// <summary>The machine that holds this state.</summary>
    public StateMachine StateMachine => stateMachine ?? throw new InvalidOperationException("State machine has not been set on this state");

    /// <param name="payload">What the change brought along, if anything.</param>
    protected internal virtual void OnEnter(object? payload) { }

    protected internal virtual void OnUpdate() { }

    protected internal virtual void OnExit() { }

    protected internal virtual void SetStateMachine(StateMachine machine)
    {
        if (stateMachine != null)
            throw new InvalidOperationException($"State {Name} has been added to multiple state machines ({stateMachine.Name} and {machine.Name}), this is not allowed");
        stateMachine = machine;
    }

    internal void Enter(object? payload)
    {
        Entered?.Invoke();
        OnEnter(payload);
    }

    internal void Exit()
    {
        Exited?.Invoke();
        OnExit();
    }
}
