namespace Larkspur.GameFramework;

/// <summary>The declared transitions of one kind, in the order in which their source, their target and they themselves came.</summary>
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

    /// <summary>Stores the one transition to a state that may be taken from anywhere; false when there already is one.</summary>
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
