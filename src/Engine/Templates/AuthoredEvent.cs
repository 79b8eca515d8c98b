namespace Engine;

/// <summary>
/// An event that content and code can listen to: a press, a shown panel, a moment in a clip. Content names public methods of components;
/// code adds callbacks. If a listener throws, the error is logged and the others still run.
/// </summary>
public class AuthoredEvent
{
    // Replaced, never modified, so that listeners can be added and removed while the event runs.
    AuthoredCall[] calls = [];
    Action[] listeners = [];

    public virtual bool HasListeners => calls.Length + listeners.Length > 0;

    /// <summary>The calls that content bound to this event.</summary>
    public IReadOnlyList<AuthoredCall> Calls => calls;

    /// <summary>The type of value that the event passes to its listeners, if any.</summary>
    public virtual Type? ValueType => null;

    public void AddListener(Action listener) => listeners = [.. listeners, listener];

    /// <summary>Removes a listener; if it was added several times, only the last one.</summary>
    public void RemoveListener(Action listener) => listeners = Without(listeners, listener);

    /// <summary>Removes the listeners added by code; calls bound by content stay.</summary>
    public virtual void RemoveAllListeners() => listeners = [];

    public void AddCall(AuthoredCall call) => calls = [.. calls, call];

    public void RemoveCalls() => calls = [];

    public void Invoke() => Run(null);

    private protected void Run(object? value)
    {
        foreach (var call in calls)
        {
            try { call.Invoke(value); }
            catch (Exception error) { EngineLog.Exception(error, call.Target); }
        }
        foreach (var listener in listeners)
        {
            try { listener(); }
            catch (Exception error) { EngineLog.Exception(error, listener.Target); }
        }
    }

    private protected static T[] Without<T>(T[] all, T one) where T : Delegate
    {
        int at = Array.LastIndexOf(all, one);
        return at < 0 ? all : [.. all[..at], .. all[(at + 1)..]];
    }

    /// <summary>The copy has the same authored calls, on the copied targets; listeners added by code stay with the original.</summary>
    internal AuthoredEvent CopyWith(Func<object?, object?> copy)
    {
        var made = (AuthoredEvent)Activator.CreateInstance(GetType())!;
        made.calls = calls.Length == 0 ? [] : [.. calls.Select(c => c.CopyWith(copy))];
        return made;
    }
}

/// <summary>An event that passes a value: a slider's position, a toggle's state, an entered text.</summary>
public sealed class AuthoredEvent<T> : AuthoredEvent
{
    Action<T>[] valueListeners = [];

    public override bool HasListeners => valueListeners.Length > 0 || base.HasListeners;

    public override Type ValueType => typeof(T);

    public void AddListener(Action<T> listener) => valueListeners = [.. valueListeners, listener];

    public void RemoveListener(Action<T> listener) => valueListeners = Without(valueListeners, listener);

    public override void RemoveAllListeners()
    {
        valueListeners = [];
        base.RemoveAllListeners();
    }

    public void Invoke(T value)
    {
        Run(value);
        foreach (var listener in valueListeners)
        {
            try { listener(value); }
            catch (Exception error) { EngineLog.Exception(error, listener.Target); }
        }
    }
}
