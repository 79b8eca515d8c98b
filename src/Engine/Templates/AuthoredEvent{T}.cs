namespace Engine;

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
