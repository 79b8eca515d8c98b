using System.Collections;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// Keeps objects for reuse. Those in use (alive) are at the front of one list, followed by the spare ones; the last one returned is
/// reused first. A negative limit means no limit.
/// </summary>
public sealed class ObjectPool<T> : IEnumerable<T>, IDisposable where T : class
{
    readonly List<T?> itemPool = [];
    readonly Func<T> onCreateItem;
    bool disposedValue;

    public ObjectPool(
        Func<T> _onCreate, Action<T>? _onEnabled = null, Action<T>? _onDisabled = null, Action<T>? _onDestroyed = null, int _limit = -1)
    {
        ArgumentNullException.ThrowIfNull(_onCreate);
        onCreateItem = _onCreate;
        OnEnabled += _onEnabled;
        OnDisabled += _onDisabled;
        OnDestroyed += _onDestroyed;
        PoolLimit = _limit;
    }

    public event Action<T>? OnEnabled, OnDisabled, OnDestroyed;

    public int AliveObjects { get; private set; }

    /// <summary>The maximum number of items, alive and spare. Lowering it removes none.</summary>
    public int PoolLimit { get; set; }

    public T this[int _index]
    {
        get
        {
            ObjectDisposedException.ThrowIf(disposedValue, this);
            return _index >= 0 && _index < AliveObjects ? itemPool[_index]! : throw new IndexOutOfRangeException();
        }
    }

    /// <summary>Gets a spare or a new item. If the pool is full, logs an error and returns false.</summary>
    public bool GetNextItem([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? _item)
    {
        ObjectDisposedException.ThrowIf(disposedValue, this);
        _item = null;
        while (AliveObjects < itemPool.Count && IsEmpty(itemPool[AliveObjects])) itemPool.RemoveAt(AliveObjects);
        if (AliveObjects == itemPool.Count)
        {
            if (!HasRoom) DropEmptyEntries();
            if (!HasRoom)
            {
                EngineLog.Error($"Unable to create a new pool entry for use. The pool has reached the maximum size of {PoolLimit}");
                return false;
            }
            if (AliveObjects == itemPool.Count) itemPool.Add(CreateItem());
        }
        _item = itemPool[AliveObjects]!;
        OnEnabled?.Invoke(_item);
        AliveObjects++;
        return true;
    }

    /// <summary>Enables, disables and creates items until exactly this many are alive.</summary>
    public bool BatchSetAlive(int _count)
    {
        ObjectDisposedException.ThrowIf(disposedValue, this);
        if (PoolLimit >= 0 && _count > PoolLimit)
        {
            EngineLog.Error($"Unable to set the pool alive count to {_count} as the maximum allowed size is {PoolLimit}");
            return false;
        }
        DropEmptyEntries();
        for (; AliveObjects > _count; AliveObjects--) OnDisabled?.Invoke(itemPool[AliveObjects - 1]!);
        for (; AliveObjects < _count; AliveObjects++)
        {
            if (AliveObjects == itemPool.Count) itemPool.Add(CreateItem());
            OnEnabled?.Invoke(itemPool[AliveObjects]!);
        }
        return true;
    }

    /// <summary>Returns an item to the pool; true if it was alive.</summary>
    public bool ReturnItem(T? _item)
    {
        ObjectDisposedException.ThrowIf(disposedValue, this);
        int at = IsEmpty(_item) ? -1 : itemPool.FindIndex(0, AliveObjects, item => ReferenceEquals(item, _item));
        if (at < 0) return false;
        Retire(at);
        return true;
    }

    /// <summary>Returns every alive item that meets the criteria; true if there was one.</summary>
    public bool ReturnItems(Predicate<T> _criteria)
    {
        ObjectDisposedException.ThrowIf(disposedValue, this);
        bool any = false;
        for (int i = 0; i < AliveObjects;)
        {
            if (IsEmpty(itemPool[i]) || !_criteria(itemPool[i]!)) { i++; continue; }
            Retire(i);          // another item is here now
            any = true;
        }
        return any;
    }

    /// <summary>Makes all items spare, or destroys them.</summary>
    public void ResetPool(bool _destroyItems = false)
    {
        ObjectDisposedException.ThrowIf(disposedValue, this);
        Reset(_destroyItems);
    }

    public T? Find(Predicate<T> _criteria, int _startIndex = 0) =>
        FindIndex(_criteria, _startIndex) is var at and >= 0 ? itemPool[at] : null;

    public int FindIndex(Predicate<T> _criteria, int _startIndex = 0)
    {
        ObjectDisposedException.ThrowIf(disposedValue, this);
        for (int i = _startIndex; i < AliveObjects; i++)
            if (!IsEmpty(itemPool[i]) && _criteria(itemPool[i]!)) return i;
        return -1;
    }

    /// <summary>Iterates over the alive items, including changes made meanwhile.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        ObjectDisposedException.ThrowIf(disposedValue, this);
        for (int i = 0; i < AliveObjects; i++) yield return itemPool[i]!;
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public void Dispose()
    {
        if (disposedValue) return;
        Reset(destroyItems: true);
        disposedValue = true;
    }

    /// <summary>Whether the pool exists and has room for another alive item.</summary>
    public static implicit operator bool(ObjectPool<T>? _pool) =>
        _pool is not null && (_pool.PoolLimit < 0 || _pool.AliveObjects < _pool.PoolLimit);

    bool HasRoom => PoolLimit < 0 || itemPool.Count < PoolLimit || AliveObjects < itemPool.Count;

    /// <summary>A destroyed scene object counts as missing.</summary>
    static bool IsEmpty(T? item) => item is null or EngineObject { IsDestroyed: true };

    T CreateItem() =>
        onCreateItem() is { } item && !IsEmpty(item)
            ? item
            : throw new NullReferenceException($"Unable to create a new item of type {typeof(T).Name} for the pool");

    void Retire(int at)
    {
        var item = itemPool[at]!;
        AliveObjects--;
        (itemPool[at], itemPool[AliveObjects]) = (itemPool[AliveObjects], item);
        OnDisabled?.Invoke(item);
    }

    void DropEmptyEntries()
    {
        for (int i = itemPool.Count - 1; i >= 0; i--)
        {
            if (!IsEmpty(itemPool[i])) continue;
            itemPool.RemoveAt(i);
            if (i < AliveObjects) AliveObjects--;
        }
    }

    void Reset(bool destroyItems)
    {
        DropEmptyEntries();
        for (int i = 0; i < itemPool.Count; i++)
        {
            int at = destroyItems ? i : itemPool.Count - 1 - i;
            if (at < AliveObjects) OnDisabled?.Invoke(itemPool[at]!);
            if (destroyItems) OnDestroyed?.Invoke(itemPool[at]!);
        }
        if (destroyItems) itemPool.Clear();
        AliveObjects = 0;
    }

    // Pools of copies of a template: activated when used, deactivated when spare, destroyed with the pool.

    public static ObjectPool<U> CreateComponentPool<U>(U _template, Transform? _parent = null, int _limit = -1) where U : Component =>
        CreateComponentPool(() => _template.Instantiate(_parent?.Object), _limit);

    public static ObjectPool<U> CreateComponentPool<U>(Func<U> _onCreate, int _limit = -1) where U : Component => new(
        _onCreate,
        item => item.Object.SetActive(true),
        item => item.Object.SetActive(false),
        item => EngineObject.Destroy(item.Object),
        _limit);
}
