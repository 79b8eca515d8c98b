using Engine;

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

    /// <param name="payload">Data passed along with the change, if any.</param>
    protected internal virtual void OnEnter(object? payload) { }

    protected internal virtual void OnUpdate() { }

    protected internal virtual void OnExit() { }

    protected internal virtual void SetStateMachine(StateMachine machine)
    {
        if (stateMachine != null)
            throw new InvalidOperationException(
                $"State {Name} has been added to multiple state machines ({stateMachine.Name} and {machine.Name}), this is not allowed");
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

/// <summary>
/// A state that starts a task when entered. Once the task has finished, the next update moves the machine on to the state named in
/// <see cref="StateMachine.AddAsyncState(AsyncState, BaseState, Action?, string?)"/>. Leaving the state doesn't cancel the task.
/// </summary>
public class AsyncState(string name, Func<Task?>? onEnterAsync) : BaseState(name)
{
    internal BaseState? transitionOnComplete;

    bool isComplete;
    int entries;

    /// <summary>The task of the latest entry.</summary>
    public Task onEnterAsyncTask { get; private set; } = Task.CompletedTask;

    protected internal override void OnEnter(object? payload)
    {
        isComplete = false;
        if (onEnterAsync is null) throw new InvalidOperationException("Async state has no valid callback");
        Work(onEnterAsync, ++entries).Forget();
    }

    async Task Work(Func<Task?> work, int entry)
    {
        onEnterAsyncTask = work() ?? Task.CompletedTask;
        await onEnterAsyncTask;
        // Ignores the task of an earlier entry.
        if (entry == entries) isComplete = true;
    }

    protected internal override void OnUpdate()
    {
        if (isComplete && transitionOnComplete != null) StateMachine.ChangeState(transitionOnComplete);
    }
}
