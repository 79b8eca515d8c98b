using Engine;

namespace Larkspur.Utilities;

public static class ListExtensions
{
    /// <summary>
    /// Shuffles in place with the caller's own stream (Fisher and Yates, from the back): a list of n elements makes n − 1
    /// draws, so a seeded stream gives the same order everywhere.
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
