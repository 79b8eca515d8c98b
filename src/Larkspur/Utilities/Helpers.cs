using Engine;

namespace Larkspur.Utilities;

/// <summary>General functions on texts, arrays and lists.</summary>
public static class Helpers
{
    public delegate bool BoolPredicate<in T>(T _checkVal);

    /// <summary>Null and empty texts are equal; otherwise every character counts.</summary>
    public static bool IsStringEquals(string? _a, string? _b) =>
        string.IsNullOrEmpty(_a) ? string.IsNullOrEmpty(_b) : string.Equals(_a, _b, StringComparison.Ordinal);

    /// <summary>Compares with the text of a value; for an enum, with its member's name.</summary>
    public static bool IsStringEquals<E>(string? _a, E _b) => IsStringEquals(_a, _b?.ToString());

    public static bool IsStringEqualsEither(string? _a, params ReadOnlySpan<string?> _b)
    {
        foreach (var candidate in _b)
            if (IsStringEquals(_a, candidate)) return true;
        return false;
    }

    /// <summary>
    /// The 32-bit hash under which room items are saved: it must never change. Two lanes take the text's 32-bit words in turn.
    /// </summary>
    public static int GetStringHashCode(string _str)
    {
        int first = 352654597, second = first;
        for (int at = 0; at < _str.Length; at += 4)
        {
            first = unchecked((first << 5) + first + (first >> 27)) ^ Word(_str, at);
            if (_str.Length - at < 3) break;
            second = unchecked((second << 5) + second + (second >> 27)) ^ Word(_str, at + 2);
        }
        return unchecked(first + second * 1566083941);
    }

    /// <summary>Two 16-bit units, the first in the low half; a missing one counts as 0.</summary>
    static int Word(string text, int at) => text[at] | (at + 1 < text.Length ? text[at + 1] << 16 : 0);

    public static int IndexOf<T>(T[] _array, T _val)
    {
        for (int i = 0; i < _array.Length; i++)
            if (_array[i]!.Equals(_val)) return i;
        return -1;
    }

    public static T? Find<T>(T[] _array, BoolPredicate<T> _predicate)
    {
        foreach (var element in _array)
            if (_predicate(element)) return element;
        return default;
    }

    public static void Resize<T>(List<T?> list, int newCount)
    {
        if (newCount < list.Count) list.RemoveRange(Math.Max(newCount, 0), list.Count - Math.Max(newCount, 0));
        while (list.Count < newCount) list.Add(default);
    }

    /// <summary>For arrays and lists alike.</summary>
    public static void SwapElements<T>(IList<T> list, int index1, int index2) =>
        (list[index1], list[index2]) = (list[index2], list[index1]);

    /// <summary>Reorders in place so that no element stays where it was, with the platform's random source.</summary>
    public static void Shuffle<T>(T[] _array)
    {
        if (_array.Length < 2) return;
        for (int i = _array.Length - 1; i >= 2; i--) SwapElements(_array, i, Chance.Range(1, i));
        SwapElements(_array, 0, _array.Length == 2 ? 1 : Chance.Range(1, _array.Length - 1));
    }

    /// <summary>The same seed and length give the same order. The state of the random source doesn't change.</summary>
    public static void Shuffle<T>(T[] _array, int _seed)
    {
        uint kept = Chance.State;
        Chance.Seed(_seed);
        Shuffle(_array);
        Chance.State = kept;
    }

    // Searching scenes, and colours.

    /// <summary>Searches breadth-first, starting with the parent itself.</summary>
    public static Transform? FindChildRecursive(Transform a_parent, string a_name)
    {
        var waiting = new Queue<Transform>([a_parent]);
        while (waiting.TryDequeue(out var at))
        {
            if (at.Object.Name == a_name) return at;
            foreach (var child in at.Children) waiting.Enqueue(child);
        }
        return null;
    }

    public static T? FindComponentInHierarchyEvenIfInactive<T>() where T : Component => Scenes.Find<T>(includeInactive: true);

    /// <summary>The root objects that survive scene changes.</summary>
    public static List<SceneObject> GetPersistentSceneObjects() => [.. Scenes.Persistent.Roots];

    public static Color ColourWithAlpha(Color color, float a) => color.WithAlpha(a);
}
