using Engine;

namespace Larkspur.GameFramework;

/// <summary>
/// A state whose entry starts a piece of work. Once that has finished, the next update moves the machine on to the state
/// named in <see cref="StateMachine.AddAsyncState(AsyncState, BaseState, Action?, string?)"/>. Leaving the state doesn't cancel the work.
/// </summary>
public class AsyncState(string name, Func<Task?>? onEnterAsync) : BaseState(name)
{
    internal BaseState? transitionOnComplete;

    bool isComplete;
    int entries;

    /// <summary>The work of the latest entry.</summary>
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
        // The work of an earlier entry says nothing about this one.
        if (entry == entries) isComplete = true;
    }

    protected internal override void OnUpdate()
    {
        if (isComplete && transitionOnComplete != null) StateMachine.ChangeState(transitionOnComplete);
    }
}
