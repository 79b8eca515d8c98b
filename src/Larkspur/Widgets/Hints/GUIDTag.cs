using Engine;

namespace Larkspur.Widgets;

/// <summary>Marks an object so that it can be found by a text that stays the same when layouts change.</summary>
public sealed class GUIDTag : Component
{
    static readonly Dictionary<string, List<SceneObject>> tagged = [];

    [Authored] string guid = "";

    public string GUID => guid;

    [ProgramLoad]
    static void Forget() => tagged.Clear();

    protected override void Awake()
    {
        if (!tagged.TryGetValue(guid, out var objects)) tagged[guid] = objects = [];
        objects.Add(Object);
    }

    /// <summary>Others with the same text are then found by <see cref="ForceFind"/> alone.</summary>
    protected override void OnDestroy() => tagged.Remove(guid);

    /// <summary>The first active object with this text, or else the first of all.</summary>
    public static SceneObject? Find(string guid)
    {
        if (string.IsNullOrEmpty(guid) || !tagged.TryGetValue(guid, out var objects)) return null;
        return objects.Find(o => o is { IsDestroyed: false, ActiveInHierarchy: true }) ?? objects.Find(o => o != null);
    }

    /// <summary>Searches all active objects; slower, but it misses none.</summary>
    public static SceneObject? ForceFind(string guid) => Scenes.FindAll<GUIDTag>().Find(t => t.guid == guid)?.Object;
}
