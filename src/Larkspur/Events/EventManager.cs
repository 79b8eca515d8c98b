using Engine;

namespace Larkspur.Events;

/// <summary>
/// The event bus. <c>Fire</c> delivers a record synchronously to the listeners of its type, in order of registration. Cues are
/// identified by a text and carry only their sender: see the other half of this class. Main thread only.
/// </summary>
public static class EventManager
{
    /// <summary>Callbacks that empty each listener list ever used, of both kinds.</summary>
    static readonly List<Action> allListeners = [];

    /// <summary>The registries in use, one for each record type, each with a callback that resets it.</summary>
    static readonly Dictionary<Type, Action> genericEventManagerTypes = [];

    /// <summary>Delivers a record to all listeners of its type. Allocates nothing.</summary>
    /// <param name="_sender">Who fires it; never null.</param>
    public static void Fire<EventType>(object _sender, EventType _event) where EventType : struct =>
        EventManager<EventType>.Fire(_sender, _event);

    /// <summary>Registers a listener, unless an equal one (same function, same object) is already registered.</summary>
    public static void Listen<EventType>(Action<object, EventType> _callback) where EventType : struct =>
        EventManager<EventType>.Listen(_callback);

    /// <summary>
    /// Registers a listener that needs neither sender nor record. It can't be removed on its own: components pass themselves as its
    /// owner instead. Registered twice, it is called twice.
    /// </summary>
    public static void Listen<EventType>(Action _callback) where EventType : struct =>
        EventManager<EventType>.Listen(WithoutArguments<EventType>(_callback));

    /// <summary>Registers a listener for as long as <paramref name="_owner"/> lives.</summary>
    public static void Listen<EventType>(Action<object, EventType> _callback, Component _owner) where EventType : struct
    {
        ArgumentNullException.ThrowIfNull(_owner);
        if (_owner.IsDestroyed) return;
        EventManager<EventType>.Listen(_callback);
        _owner.Lifetime.Register(() => EventManager<EventType>.RemoveListener(_callback));
    }

    /// <inheritdoc cref="Listen{EventType}(Action{object, EventType}, Component)"/>
    public static void Listen<EventType>(Action _callback, Component _owner) where EventType : struct =>
        Listen(WithoutArguments<EventType>(_callback), _owner);

    /// <summary>Removes a listener. Any delegate for the same function and object will do.</summary>
    public static void RemoveListener<EventType>(Action<object, EventType>? _callback) where EventType : struct =>
        EventManager<EventType>.RemoveListener(_callback);

    public static void RemoveAllListeners<EventType>() where EventType : struct => EventManager<EventType>.RemoveAllListeners();

    /// <summary>Removes every listener of every record type and every cue.</summary>
    public static void RemoveAllListeners()
    {
        foreach (var empty in allListeners) empty();
    }

    internal static void RegisterGenericEventManagerType(Type _type, Action _reset) => genericEventManagerTypes.TryAdd(_type, _reset);

    internal static void RegisterListenerCollection(Action _empty) => allListeners.Add(_empty);

    // Each call makes a new adapter, so no two registrations are equal.
    static Action<object, EventType> WithoutArguments<EventType>(Action _callback)
    {
        ArgumentNullException.ThrowIfNull(_callback);
        return (_, _) => _callback();
    }

    [ProgramLoad]
    static void Init()
    {
        allListeners.Clear();
        standardEventListeners.Clear();
        standardEventObservers.Clear();
        foreach (var reset in genericEventManagerTypes.Values) reset();
    }

    // Cues for sound and haptics: events that are identified by a text and carry only their sender.

    static readonly Dictionary<string, List<Action<object?>>> standardEventListeners = new(StringComparer.Ordinal);

    /// <summary>Called for every cue.</summary>
    static readonly List<Action<string, object?>> standardEventObservers = [];

    /// <summary>Registers a callback for an id, unless an equal one is already registered.</summary>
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

    /// <summary>
    /// Registers a callback that receives every cue, with its id, after the id's own listeners. An equal one isn't added again.
    /// </summary>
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
    /// <exception cref="InvalidOperationException">A callback added or removed a listener of this id.</exception>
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
