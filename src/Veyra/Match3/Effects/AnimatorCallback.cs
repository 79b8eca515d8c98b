namespace Veyra.Match3;

/// <summary>
/// Tells code of moments in an animation: clips call <see cref="RunCallback"/> and <see cref="RunNamedCallback"/> by name.
/// Whoever takes an animated object out of a pool clears what its former user has left here.
/// </summary>
public sealed partial class AnimatorCallback : Component
{
    [Authored] AuthoredEvent EngineCallback = new();
    [Authored] List<NamedCallbackEngineEvent> namedEngineCallbacks = [];

    readonly Dictionary<string, Action> namedCallbacks = [];

    /// <summary>Runs in the order in which they were added, before what content has bound.</summary>
    public event Action? Callback;

    public void RunCallback()
    {
        Callback?.Invoke();
        EngineCallback.Invoke();
    }

    /// <summary>Removes all callbacks of code.</summary>
    public void ClearCallback() => Callback = null;

    /// <summary>Runs what content has bound to the name, the first entry only, and then the callbacks of code.</summary>
    public void RunNamedCallback(string _callback)
    {
        namedEngineCallbacks.Find(entry => entry.name == _callback)?.callback.Invoke();
        if (namedCallbacks.TryGetValue(_callback, out var run)) run();
    }

    public void SubscribeNamedCallback(string _callback, Action _action) =>
        namedCallbacks[_callback] = namedCallbacks.TryGetValue(_callback, out var present) ? present + _action : _action;

    /// <summary>Takes the action away again: the one added last if it was added several times.</summary>
    public void UnsubscribeNamedCallback(string _callback, Action _action)
    {
        if (!namedCallbacks.TryGetValue(_callback, out var present)) return;
        if (present - _action is { } left) namedCallbacks[_callback] = left;
        else namedCallbacks.Remove(_callback);
    }

    public void ClearNamedCallbacks() => namedCallbacks.Clear();
}
