using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Remembers where authored objects were written, while content is being checked.</summary>
static class ContentPlaces
{
    static ConditionalWeakTable<object, AuthoredNode>? places;

    /// <summary>Whether content is being checked.</summary>
    public static bool IsNoting => places != null;

    public static void Begin() => places = [];

    public static void End() => places = null;

    public static void Note(object made, AuthoredNode place)
    {
        if (!made.GetType().IsValueType) places?.AddOrUpdate(made, place);
    }

    public static AuthoredNode? Of(object made) => places != null && places.TryGetValue(made, out var place) ? place : null;
}
