namespace Engine;

/// <summary>Components that receive one per-frame callback, by declared order and then in the order they woke.</summary>
sealed class FrameList
{
    readonly List<(Component? Component, int Order)> entries = [], latecomers = [];
    int running, missing;

    /// <summary>Components added while the list runs wait for the next frame.</summary>
    public void Add(Component component, int order)
    {
        if (running > 0) latecomers.Add((component, order));
        else Insert(component, order);
    }

    public void Run(Action<Component> callback, bool onlyStarted)
    {
        running++;
        for (int i = 0; i < entries.Count; i++)
        {
            var (component, order) = entries[i];
            if (component is null) continue;
            if (component.IsDestroyed) { entries[i] = (null, order); missing++; continue; }
            if (component.IsOn && (component.IsStarted || !onlyStarted)) ComponentLife.Guard(component, callback);
        }
        running--;
        if (running > 0) return;
        foreach (var (component, order) in latecomers) Insert(component, order);
        latecomers.Clear();
        if (missing <= 32 || missing * 2 <= entries.Count) return;
        entries.RemoveAll(static entry => entry.Component is null);
        missing = 0;
    }

    public void Clear()
    {
        entries.Clear();
        latecomers.Clear();
        missing = 0;
    }

    void Insert(Component? component, int order)
    {
        int at = entries.Count;
        while (at > 0 && entries[at - 1].Order > order) at--;       // most share order 0 and go to the end
        entries.Insert(at, (component, order));
    }
}
