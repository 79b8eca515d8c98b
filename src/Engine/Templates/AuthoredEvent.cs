namespace Engine;

/// <summary>
/// Something that content or code may listen to: a press, a shown panel, a moment in a clip. Content names public operations
/// of components; code adds functions. A listener that fails is reported and keeps no other from its turn.
/// </summary>
public class AuthoredEvent
{
    // Replaced, never changed, so that listeners may come and go while the event runs.
    AuthoredCall[] calls = [];
    Action[] listeners = [];

    public virtual bool HasListeners => calls.Length + listeners.Length > 0;

    /// <summary>What content bound to this event.</summary>
    public IReadOnlyList<AuthoredCall> Calls => calls;

    /// <summary>What the event hands to its listeners, if anything.</summary>
    public virtual Type? ValueType => null;

    public void AddListener(Action listener) => listeners = [.. listeners, listener];

    /// <summary>Takes one listener away again: the one added last if it was added several times.</summary>
    public void RemoveListener(Action listener) => listeners = Without(listeners, listener);

    /// <summary>Takes away what code added; what content bound stays.</summary>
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

    /// <summary>A copy has the same authored calls, on the copied targets; listeners of code stay with the original.</summary>
    internal AuthoredEvent CopyWith(Func<object?, object?> copy)
    {
        var made = (AuthoredEvent)Activator.CreateInstance(GetType())!;
        made.calls = calls.Length == 0 ? [] : [.. calls.Select(c => c.CopyWith(copy))];
        return made;
    }
}

/// <summary>An event that hands over a value: a slider's place, a toggle's state, an entered text.</summary>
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
