using Engine;

namespace Larkspur.Utilities;

public static class DictionaryExtensions
{
    public static TValue? GetOrDefaultValue<TKey, TValue>(this IReadOnlyDictionary<TKey, TValue> _dict, TKey _key,
        TValue? _default = default) =>
        _dict.TryGetValue(_key, out var value) ? value : _default;
}

public static class ListExtensions
{
    /// <summary>
    /// Shuffles in place with the caller's own random stream (Fisher–Yates, from the end). A list of n elements takes n − 1 draws,
    /// so a seeded stream gives the same order everywhere.
    /// </summary>
    public static void Shuffle<T>(this IList<T> list, ref RandomStream random)
    {
        for (int left = list.Count; left > 1;)
        {
            int chosen = random.Index(left--);
            (list[chosen], list[left]) = (list[left], list[chosen]);
        }
    }

    public static bool IndexIsInRange<T>(this IReadOnlyCollection<T> list, int _index) => _index >= 0 && _index < list.Count;
}

/// <summary>Searching and counting in sequences and lists.</summary>
public static class SequenceExtensions
{
    /// <summary>The first match, or null. For value types, whose default could also be a match.</summary>
    public static T? FirstOrDefaultNullable<T>(this IEnumerable<T> _collection, Func<T?, bool> _predicate) where T : struct
    {
        foreach (var element in _collection)
            if (_predicate(element)) return element;
        return null;
    }

    public static int IndexOf<T>(this IEnumerable<T> _collection, Func<T, bool> _predicate)
    {
        int index = 0;
        foreach (var element in _collection)
        {
            if (_predicate(element)) return index;
            index++;
        }
        return -1;
    }

    /// <summary>-1 for null, even if the sequence contains nulls.</summary>
    public static int IndexOf<T>(this IEnumerable<T> _collection, T? _value) =>
        _value is null ? -1 : _collection.IndexOf(element => _value.Equals(element));

    public static IEnumerable<T> ExcludeNull<T>(this IEnumerable<T?> enumerable) where T : class =>
        enumerable.Where(element => element is not null)!;

    public static IEnumerable<T> ForEach<T>(this IEnumerable<T> enumerable, Action<T> action)
    {
        foreach (var element in enumerable) action(element);
        return enumerable;
    }

    public static int FirstIndex<T>(this IReadOnlyList<T> list, Func<T, int, bool> predicate, int defaultValue = -1)
    {
        for (int i = 0; i < list.Count; i++)
            if (predicate(list[i], i)) return i;
        return defaultValue;
    }

    public static int Count<T>(this IReadOnlyList<T> list, Func<T, int, bool> predicate)
    {
        int count = 0;
        for (int i = 0; i < list.Count; i++)
            if (predicate(list[i], i)) count++;
        return count;
    }
}
