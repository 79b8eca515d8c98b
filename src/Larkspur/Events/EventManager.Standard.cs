using Engine;

namespace Larkspur.Events;

// Events named by a text, which carry nothing but their sender: cues for sound and haptics.
public static partial class EventManager
{
    static readonly Dictionary<string, List<Action<object?>>> standardEventListeners = new(StringComparer.Ordinal);

    /// <summary>Those who hear every cue.</summary>
    static readonly List<Action<string, object?>> standardEventObservers = [];

    /// <summary>Registers a callback for an id; an equal one is not added again.</summary>
    public static void Listen(string _eventId, Action<object?> _callback)
    {
        Require(_eventId);
        ArgumentNullException.ThrowIfNull(_callback);
        if (!standardEventListeners.TryGetValue(_eventId, out var listeners))
        {
            standardEventListeners.Add(_eventId, listeners = []);
            RegisterListenerCollection(listeners.Clear);
        }
        if (!listeners.Contains(_callback)) listeners.Add(_callback);
    }

    /// <summary>Registers a callback for an id for as long as <paramref name="_owner"/> lives.</summary>
    public static void Listen(string _eventId, Action<object?> _callback, Component _owner)
    {
        ArgumentNullException.ThrowIfNull(_owner);
        if (_owner.IsDestroyed) return;
        Listen(_eventId, _callback);
        _owner.Lifetime.Register(() => RemoveListener(_eventId, _callback));
    }

    /// <summary>Registers a callback that hears every cue, with its id, after the id's own listeners. An equal one is not added again.</summary>
    public static void ListenToAll(Action<string, object?> _callback)
    {
        ArgumentNullException.ThrowIfNull(_callback);
        if (standardEventObservers.Count == 0) RegisterListenerCollection(standardEventObservers.Clear);
        if (!standardEventObservers.Contains(_callback)) standardEventObservers.Add(_callback);
    }

    public static void RemoveListener(string _eventId, Action<object?> _callback)
    {
        Require(_eventId);
        ArgumentNullException.ThrowIfNull(_callback);
        if (standardEventListeners.TryGetValue(_eventId, out var listeners)) listeners.Remove(_callback);
    }

    public static void RemoveAllListeners(string _eventId)
    {
        Require(_eventId);
        if (standardEventListeners.TryGetValue(_eventId, out var listeners)) listeners.Clear();
    }

    /// <summary>Calls the id's listeners in order of registration.</summary>
    /// <exception cref="InvalidOperationException">A callback changed who listens to this id.</exception>
    public static void Fire(string _eventId, object? _sender)
    {
        Require(_eventId);
        if (standardEventListeners.TryGetValue(_eventId, out var listeners))
            foreach (var listener in listeners) listener(_sender);
        foreach (var observer in standardEventObservers) observer(_eventId, _sender);
    }

    static void Require(string _eventId)
    {
        if (string.IsNullOrWhiteSpace(_eventId)) throw new ArgumentNullException(nameof(_eventId));
    }
}
