using System.Collections.Concurrent;

namespace Engine;

public static partial class ContentCatalogue
{
    /// <summary>Addresses of files that can't be read and were reported.</summary>
    static readonly ConcurrentDictionary<(string Key, Type Type), bool> damaged = new();

    /// <summary>
    /// Loads what a value in other content refers to; it lives as long as that content. One damaged picture or animator keeps no
    /// screen from opening: it is reported and something else takes its place. The content check wants to know, and gets the fault.
    /// </summary>
    internal static object? LoadReferred(string key, Type type)
    {
        bool isReplaced = type == typeof(Sprite) || type == typeof(AnimatorController);
        if (!isReplaced || ContentPlaces.IsNoting) return Load(key, type);
        if (!damaged.ContainsKey((key, type)))
        {
            try { return Load(key, type); }
            catch (ContentException fault) when (fault.File != null)        // a name that leads nowhere is a fault of who wrote it
            {
                if (damaged.TryAdd((key, type), true)) EngineLog.Error(fault.Message);
            }
        }
        return type == typeof(Sprite) ? MissingPicture.Sprite : null;
    }
}
