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
            throw new Exception($"There are {keys.Count} keys and {values.Count} values after deserialisation. Make sure that both key and value types are serialisable.");
        for (int i = 0; i < keys.Count; i++) Add(keys[i], values[i]);
    }
}
