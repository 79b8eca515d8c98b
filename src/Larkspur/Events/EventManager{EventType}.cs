namespace Larkspur.Events;

/// <summary>
/// The listeners of one record type. <see cref="Fire"/> calls each of them once, in order. A listener removed during a delivery is
/// no longer called; one added during it is called last.
/// </summary>
static class EventManager<EventType> where EventType : struct
{
    /// <summary>In order of registration. A listener removed during a delivery leaves a gap (null).</summary>
    static readonly List<Action<object, EventType>?> listeners = [];

    /// <summary>
    /// Which listener left which gap: if it registers again during the same delivery, it returns to its old place and isn't called
    /// twice.
    /// </summary>
    static readonly List<(Action<object, EventType> Listener, int Place)> gaps = [];

    static bool listenerRegistered;

    /// <summary>The number of the delivery in progress; 0 if there is none.</summary>
    public static long Delivery { get; private set; }

    /// <summary>The number of the delivery that began last.</summary>
    public static long LastDelivery { get; private set; }

    static EventManager() => EventManager.RegisterGenericEventManagerType(typeof(EventManager<EventType>), ResetStaticFields);

    public static void Listen(Action<object, EventType> _callback)
    {
        ArgumentNullException.ThrowIfNull(_callback);
        if (!listeners.Contains(_callback))
        {
            int gap = gaps.FindIndex(g => g.Listener == _callback);
            if (gap < 0) listeners.Add(_callback);
            else
            {
                listeners[gaps[gap].Place] = _callback;
                gaps.RemoveAt(gap);
            }
        }
        if (listenerRegistered) return;
        EventManager.RegisterListenerCollection(RemoveAllListeners);
        listenerRegistered = true;
    }

    public static void RemoveListener(Action<object, EventType>? _callback)
    {
        int place = _callback is null ? -1 : listeners.IndexOf(_callback);
        if (place >= 0) RemoveAt(place);
    }

    public static void RemoveAllListeners()
    {
        for (int i = listeners.Count - 1; i >= 0; i--)
            if (listeners[i] != null) RemoveAt(i);
    }

    static void RemoveAt(int place)
    {
        if (Delivery == 0) { listeners.RemoveAt(place); return; }
        gaps.Add((listeners[place]!, place));
        listeners[place] = null;
    }

    public static void Fire(object _sender, EventType _event)
    {
        ArgumentNullException.ThrowIfNull(_sender);
        long outer = Delivery;       // a listener may fire a record of the same type
        Delivery = ++LastDelivery;
        try
        {
            for (int i = 0; i < listeners.Count; i++) listeners[i]?.Invoke(_sender, _event);
        }
        finally
        {
            Delivery = outer;
            if (outer == 0 && gaps.Count > 0)
            {
                listeners.RemoveAll(static l => l is null);
                gaps.Clear();
            }
        }
    }

    static void ResetStaticFields()
    {
        listeners.Clear();
        gaps.Clear();
        listenerRegistered = false;
    }
}
