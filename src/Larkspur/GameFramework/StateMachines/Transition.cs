using Engine;
using Larkspur.Events;

namespace Larkspur.GameFramework;

/// <summary>Leads from one state to another, and may run a callback on the way.</summary>
public readonly struct Transition
{
    public readonly BaseState? From;
    public readonly BaseState To;

    /// <summary>Checked at each update of the machine. Without one, only an explicit change takes this transition.</summary>
    public readonly Func<bool>? Condition;

    public readonly Action? OnTransition;
    public readonly Func<Task>? OnTransitionAsync;
    public readonly string? Name;

    /// <param name="from">Null for a transition from any state.</param>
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

    /// <summary>Runs the callback, and completes when it has.</summary>
    public async Task WaitInvokeOnTransition()
    {
        if (OnTransitionAsync != null) await OnTransitionAsync();
        else OnTransition?.Invoke();
    }

    /// <summary>
    /// Runs the callback and, if it succeeds, <paramref name="onComplete"/>: within this call if the callback is synchronous.
    /// </summary>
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

/// <summary>The declared transitions of one kind, by source and target, each in order of declaration.</summary>
sealed class TransitionTable
{
    static readonly List<Transition> none = [];

    readonly Dictionary<BaseState, OrderedDictionary<BaseState, List<Transition>>> transitions = [];
    readonly OrderedDictionary<BaseState, Transition> globals = [];

    public void Add(BaseState from, Transition transition)
    {
        if (!transitions.TryGetValue(from, out var targets)) transitions.Add(from, targets = []);
        if (!targets.TryGetValue(transition.To, out var list)) targets.Add(transition.To, list = []);
        list.Add(transition);
    }

    /// <summary>Stores the only global transition to a state; false if it already has one.</summary>
    public bool AddGlobal(Transition transition) => globals.TryAdd(transition.To, transition);

    public bool TryGetGlobal(BaseState to, out Transition transition) => globals.TryGetValue(to, out transition);

    public List<Transition> Between(BaseState from, BaseState to) =>
        transitions.TryGetValue(from, out var targets) && targets.TryGetValue(to, out var list) ? list : none;

    /// <summary>The first global transition whose condition holds and that leads away from the current state.</summary>
    public bool TryFindOpenGlobal(BaseState current, out Transition open)
    {
        for (int i = 0; i < globals.Count; i++)
        {
            open = globals.GetAt(i).Value;
            if (open.To != current && open.Condition?.Invoke() == true) return true;
        }
        open = default;
        return false;
    }

    /// <summary>The first transition from the current state whose condition holds.</summary>
    public bool TryFindOpen(BaseState current, out Transition open)
    {
        open = default;
        if (!transitions.TryGetValue(current, out var targets)) return false;
        for (int i = 0; i < targets.Count; i++)
        {
            var list = targets.GetAt(i).Value;
            for (int j = 0; j < list.Count; j++)
            {
                if (list[j].Condition?.Invoke() != true) continue;
                open = list[j];
                return true;
            }
        }
        return false;
    }
}

/// <summary>Changes a machine's state when a record is fired while the source state is active.</summary>
sealed class EventTransitionListener<EventType>(StateMachine machine, BaseState target) where EventType : struct
{
    long lastBefore;

    public void Listen()
    {
        lastBefore = EventManager<EventType>.LastDelivery;
        EventManager.Listen<EventType>(Hear);
    }

    public void StopListening() => EventManager.RemoveListener<EventType>(Hear);

    void Hear(object sender, EventType record)
    {
        // The bus delivers the current record to new listeners as well: the one that led to the source state.
        if (EventManager<EventType>.Delivery <= lastBefore) return;
        machine.ChangeStateAsync(target, record, eventTrigger: true).Forget();
    }
}
