using Engine;

namespace Larkspur.GameFramework;

// Explicit changes. Without a current state, the first change enters its target directly.
public partial class StateMachine
{
    /// <summary>Runs the callbacks of all transitions declared from the current state to the target, then switches.</summary>
    /// <param name="eventTrigger">Uses the transitions that were declared as triggered by events, and only those.</param>
    /// <exception cref="InvalidOperationException">None is declared, or one has a callback that has to be awaited.</exception>
    public void ChangeState(BaseState target, object? payload = null, bool eventTrigger = false)
    {
        if (CurrentState is { } from && !TakeGlobal(target, eventTrigger))
        {
            foreach (var transition in Declared(from, target, eventTrigger))
            {
                LogChange(transition);
                if (transition.OnTransitionAsync != null)
                    throw new InvalidOperationException($"Transition callback from state {from.Name} to {target.Name} has an async transition but the non-async 'ChangeState' method was called");
                transition.OnTransition?.Invoke();
            }
        }
        SwitchToState(target, payload);
    }

    public void ChangeState(string stateName, object? payload = null, bool eventTrigger = false) =>
        ChangeState(Named(stateName), payload, eventTrigger);

    /// <summary>Like <see cref="ChangeState(BaseState, object?, bool)"/>, but awaits callbacks that take time, one after another.</summary>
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

    /// <summary>Ends when the state is the current one.</summary>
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
        return declared.Count > 0 ? declared : throw new InvalidOperationException($"No transition defined for state '{from.Name}' to '{to.Name}'");
    }

    void LogChange(Transition transition)
    {
        if (IsVerbose) Log($"Change state with transition '{transition.Name}'");
    }

    BaseState Named(string stateName) =>
        states.TryGetValue(stateName, out var state) ? state : throw new InvalidOperationException($"No state found with name '{stateName}'");
}
