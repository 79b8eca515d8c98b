using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Manages the life cycle of components and calls their per-frame callbacks in the order they woke.</summary>
static class ComponentLife
{
    static readonly List<Component> starting = [];
    static readonly FrameList updating = new(), lateUpdating = new(), quitting = new(), focusing = new();
    static int wakes;

    /// <summary>Wakes, enables or disables components to match the state of the tree below <paramref name="root"/>.</summary>
    public static void RefreshTree(SceneObject root)
    {
        if (root.ActiveInHierarchy)
        {
            WakeTree(root);
            SwitchOnTree(root);
        }
        else SwitchOffTree(root);
    }

    public static void Refresh(Component component)
    {
        bool shouldBeOn = component.Object.ActiveInHierarchy;
        if (shouldBeOn) Wake(component);
        if (shouldBeOn && component.Enabled) SwitchOn(component); else SwitchOff(component);
    }

    static void WakeTree(SceneObject at)
    {
        if (!at.ActiveInHierarchy) return;
        for (int i = 0; i < at.Components.Count; i++) Wake(at.Components[i]);
        VisitChildren(at.Transform, WakeTree);
    }

    static void SwitchOnTree(SceneObject at)
    {
        if (!at.ActiveInHierarchy) return;
        for (int i = 0; i < at.Components.Count; i++)
            if (at.Components[i].Enabled) SwitchOn(at.Components[i]);
        VisitChildren(at.Transform, SwitchOnTree);
    }

    static void SwitchOffTree(SceneObject at)
    {
        for (int i = 0; i < at.Components.Count; i++) SwitchOff(at.Components[i]);
        VisitChildren(at.Transform, SwitchOffTree);
    }

    /// <summary>A child may leave while it is visited; the one that took its place is visited next.</summary>
    static void VisitChildren(Transform parent, Action<SceneObject> visit)
    {
        for (int i = 0; i < parent.ChildCount;)
        {
            var child = parent.GetChild(i);
            visit(child.Object);
            if (i < parent.ChildCount && parent.GetChild(i) == child) i++;
        }
    }

    static void Wake(Component component)
    {
        if (component.IsAwake || component.IsDestroyed) return;
        component.IsAwake = true;
        component.WakeOrder = ++wakes;
        var callbacks = ComponentCallbacks.Of(component.GetType());
        if (callbacks.Updates) updating.Add(component, callbacks.Order);
        if (callbacks.LateUpdates) lateUpdating.Add(component, callbacks.Order);
        if (callbacks.HearsQuit) quitting.Add(component, callbacks.Order);
        if (callbacks.HearsFocus) focusing.Add(component, callbacks.Order);
        Guard(component, static c => c.Awake());
    }

    static void SwitchOn(Component component)
    {
        // An earlier Awake or OnEnable may have deactivated the object again.
        if (component.IsOn || component.IsDestroyed || !component.IsAwake || !component.Object.ActiveInHierarchy) return;
        component.IsOn = true;
        if (!component.IsStarted) starting.Add(component);
        Guard(component, static c => c.OnEnable());
    }

    static void SwitchOff(Component component)
    {
        if (!component.IsOn) return;
        component.IsOn = false;
        if (!component.Object.ActiveInHierarchy) Routine.StopAllOf(component);
        Guard(component, static c => c.OnDisable());
    }

    public static void End(Component component)
    {
        SwitchOff(component);
        Routine.StopAllOf(component);
        bool wasAwake = component.IsAwake;
        component.IsAwake = false;
        if (wasAwake) Guard(component, static c => c.OnDestroy());
        component.MarkDestroyed();
    }

    public static void StartNew()
    {
        for (int i = 0; i < starting.Count; i++)
        {
            var component = starting[i];
            if (component.IsStarted || !component.IsOn) continue;   // added again when it is enabled
            component.IsStarted = true;
            Guard(component, static c => c.Start());
        }
        starting.Clear();
    }

    public static void UpdateAll() => updating.Run(static c => c.Update(), onlyStarted: true);

    public static void LateUpdateAll() => lateUpdating.Run(static c => c.LateUpdate(), onlyStarted: true);

    public static void QuitAll() => quitting.Run(static c => c.OnApplicationQuit(), onlyStarted: false);

    public static void FocusAll(bool hasFocus) =>
        focusing.Run(hasFocus ? static c => c.OnApplicationFocus(true) : static c => c.OnApplicationFocus(false), onlyStarted: false);

    public static void Reset()
    {
        starting.Clear();
        updating.Clear();
        lateUpdating.Clear();
        quitting.Clear();
        focusing.Clear();
    }

    /// <summary>Logs a component's exception, so that the others still get their turn.</summary>
    public static void Guard(Component component, Action<Component> callback)
    {
        try { callback(component); }
        catch (Exception error) { EngineLog.Exception(error, component); }
    }
}

/// <summary>Which per-frame callbacks a component class overrides, so that the loop calls no empty ones.</summary>
sealed record ComponentCallbacks(bool Updates, bool LateUpdates, bool HearsQuit, bool HearsFocus, int Order)
{
    static readonly ConcurrentDictionary<Type, ComponentCallbacks> known = new();

    public static ComponentCallbacks Of(Type type) => known.GetOrAdd(type, static t => new ComponentCallbacks(
        Overrides(t, nameof(Component.Update)),
        Overrides(t, nameof(Component.LateUpdate)),
        Overrides(t, nameof(Component.OnApplicationQuit)),
        Overrides(t, nameof(Component.OnApplicationFocus)),
        t.GetCustomAttribute<UpdateOrderAttribute>(inherit: true)?.Order ?? 0));

    static bool Overrides(Type type, string name)
    {
        // Generic methods and overloads may share the name; only the callback itself overrides the base declaration.
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        for (var at = type; at != null && at != typeof(Component); at = at.BaseType)
            foreach (var method in at.GetMember(name, MemberTypes.Method, Own))
                if (((MethodInfo)method).GetBaseDefinition().DeclaringType == typeof(Component)) return true;
        return false;
    }
}
