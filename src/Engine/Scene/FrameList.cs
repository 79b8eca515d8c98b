namespace Engine;

/// <summary>Components that hear one per-frame callback, by declared order and then by the order in which they woke.</summary>
sealed class FrameList
{
    readonly List<Component?> components = [];
    readonly List<int> orders = [];
    int running, missing;

    public void Add(Component component, int order)
    {
        int at = components.Count;
        // Most components share order 0 and go to the end. While the list runs, a late-comer waits for the next frame there.
        if (running == 0)
            while (at > 0 && orders[at - 1] > order) at--;
        components.Insert(at, component);
        orders.Insert(at, order);
    }

    public void Run(Action<Component> callback, bool onlyStarted)
    {
        running++;
        int count = components.Count;
        for (int i = 0; i < count; i++)
        {
            var component = components[i];
            if (component is null) continue;
            if (component.IsDestroyed) { components[i] = null; missing++; continue; }
            if (component.IsOn && (component.IsStarted || !onlyStarted)) ComponentLife.Guard(component, callback);
        }
        running--;
        if (running == 0 && missing > 32 && missing * 2 > components.Count) Compact();
    }

    void Compact()
    {
        int to = 0;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not { IsDestroyed: false }) continue;
            components[to] = components[i];
            orders[to++] = orders[i];
        }
        components.RemoveRange(to, components.Count - to);
        orders.RemoveRange(to, orders.Count - to);
        missing = 0;
    }

    public void Clear()
    {
        components.Clear();
        orders.Clear();
        missing = 0;
    }
}
