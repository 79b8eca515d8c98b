using Engine;

namespace Larkspur.Utilities;

// Searches through scenes, and colours.
public static partial class Helpers
{
    /// <summary>Looks level by level, the parent itself first.</summary>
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
