namespace Larkspur.GameFramework;

/// <summary>A state made of callbacks, each of which receives the machine that holds it.</summary>
public class State(
    string name,
    StateMachine.StateDelegateOnEnter? onEnter = null,
    StateMachine.StateDelegate? onUpdate = null,
    StateMachine.StateDelegate? onExit = null) : BaseState(name)
{
    protected internal override void OnEnter(object? payload) => onEnter?.Invoke(StateMachine, payload);

    protected internal override void OnUpdate() => onUpdate?.Invoke(StateMachine);

    protected internal override void OnExit() => onExit?.Invoke(StateMachine);
}
