using Engine;

namespace Larkspur.Utilities;

/// <summary>A dictionary that content stores as two lists of the same length, and that is rebuilt after loading.</summary>
public class SerialisableDictionary<TKey, TValue> : Dictionary<TKey, TValue>, IAuthoredCallbacks where TKey : notnull
{
    [Authored] List<TKey> keys = [];
    [Authored] List<TValue> values = [];

    void IAuthoredCallbacks.BeforeStoring()
    {
        keys.Clear();
        values.Clear();
        foreach (var (key, value) in this)
        {
            keys.Add(key);
            values.Add(value);
        }
    }

    void IAuthoredCallbacks.AfterLoading()
    {
        Clear();
        if (keys.Count != values.Count)
            throw new Exception($"There are {keys.Count} keys and {values.Count} values after deserialisation. "
                + "Make sure that both key and value types are serialisable.");
        for (int i = 0; i < keys.Count; i++) Add(keys[i], values[i]);
    }
}

/// <summary>An authored reference to any object that implements an interface; code can override it.</summary>
public abstract class SerialisableInterface<T> : SerialisableInterfaceBase where T : class
{
    T? overrideInterface;

    public T? Interface
    {
        get => overrideInterface ?? reference as T;
        set => overrideInterface = value;
    }

    public void SetReference<TObject>(TObject _reference) where TObject : EngineObject, T => reference = _reference;

    public static Type GetInterfaceType() => typeof(T);

    public static implicit operator T?(SerialisableInterface<T> _reference) => _reference.Interface;
    public static implicit operator bool(SerialisableInterface<T>? _reference) => _reference?.Interface is not null;
}

/// <summary>Holds the authored object of a <see cref="SerialisableInterface{T}"/>.</summary>
public abstract class SerialisableInterfaceBase
{
    [Authored] protected EngineObject? reference;
}
