using Engine;

namespace Larkspur.Localisation;

public static class LocManagerHelpers
{
    /// <summary>The first component of a class in all scenes, inactive ones included, then among the objects that outlast scenes.</summary>
    public static T? FindComponentInHierarchyEvenIfInactive<T>() where T : class => Scenes.Find<T>(includeInactive: true);

    public static IReadOnlyList<SceneObject> GetDontDestroyOnLoadObjects() => Scenes.Persistent.Roots;
}
