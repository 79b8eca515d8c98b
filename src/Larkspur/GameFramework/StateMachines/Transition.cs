using Engine;

namespace Larkspur.GameFramework;

/// <summary>A way from one state to another, and what runs when it is taken.</summary>
public readonly struct Transition
{
    public readonly BaseState? From;
    public readonly BaseState To;

    /// <summary>Asked at each update of the machine; without one, only an explicit change takes this way.</summary>
    public readonly Func<bool>? Condition;

    public readonly Action? OnTransition;
    public readonly Func<Task>? OnTransitionAsync;
    public readonly string? Name;

    /// <param name="from">Null for a way from any state.</param>
    public Transition(BaseState? from, BaseState to, Func<bool>? condition, Action? onTransition, string? name)
        : this(from, to, condition, name) => OnTransition = onTransition;

    public Transition(BaseState? from, BaseState to, Func<bool>? condition, Func<Task>? onTransitionAsync, string? name)
        : this(from, to, condition, name) => OnTransitionAsync = onTransitionAsync;

    Transition(BaseState? from, BaseState to, Func<bool>? condition, string? name)
    {
        From = from;
        To = to;
        Condition = condition;
        Name = name;
    }

    /// <summary>Runs the callback and ends when it has.</summary>
    public async Task WaitInvokeOnTransition()
    {
        if (OnTransitionAsync != null) await OnTransitionAsync();
        else OnTransition?.Invoke();
    }

    /// <summary>Runs the callback and, when it succeeds, <paramref name="onComplete"/>: within this call if nothing has to be waited for.</summary>
    public void InvokeOnTransition(Action onComplete)
    {
        var callback = WaitInvokeOnTransition();
        if (callback.IsCompletedSuccessfully) onComplete();
        else CompleteLater(callback, onComplete).Forget();
    }

    static async Task CompleteLater(Task callback, Action onComplete)
    {
        await callback;
        onComplete();
    }

    public override string ToString() =>
        $"{(From is null ? "" : From.Name + " ")}-> {To.Name}{(string.IsNullOrEmpty(Name) ? "" : $" ({Name})")}";
}
