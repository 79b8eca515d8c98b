using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Shows hints one after another, each until the player has seen it once.</summary>
public sealed class MiniFTUE : Component
{
    [Authored] SceneObject? ftueHierarchy;
    [Authored] List<SceneObject> ftues = [];

    SceneObject? currentFTUE;

    protected override void OnEnable()
    {
        if (ftueHierarchy == null) return;
        currentFTUE = ftues.Find(hint => Preferences.GetInt(GetPreferenceKey(hint)) == 0);
        foreach (var hint in ftues) hint.SetActive(hint == currentFTUE);
        ftueHierarchy.SetActive(currentFTUE != null);
    }

    /// <summary>Marks the current hint as seen, and hides it.</summary>
    public void MiniFTUEComplete()
    {
        if (currentFTUE == null) throw new InvalidOperationException("currentFTUEScreen is null - FTUE screen was not enabled");
        Preferences.SetInt(GetPreferenceKey(currentFTUE), 1);
        Preferences.Save();
        ftueHierarchy?.SetActive(false);
        currentFTUE.SetActive(false);
        currentFTUE = null;
    }

    public static string GetPreferenceKey(SceneObject hint) => "MiniFTUE_Shown_" + Transforms.GetFullName(hint.Transform);
}

/// <summary>Forwards clicks on its object to code.</summary>
public sealed class ClickListener : BaseBehaviour, IPointerClickHandler
{
    public event Action? OnClicked;

    public void OnPointerClick(PointerEvent pointer) => OnClicked?.Invoke();
}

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

    /// <summary>After this, only <see cref="ForceFind"/> finds others with the same text.</summary>
    protected override void OnDestroy() => tagged.Remove(guid);

    /// <summary>The first active object with this text, or else the first inactive one.</summary>
    public static SceneObject? Find(string guid)
    {
        if (string.IsNullOrEmpty(guid) || !tagged.TryGetValue(guid, out var objects)) return null;
        return objects.Find(o => o is { IsDestroyed: false, ActiveInHierarchy: true }) ?? objects.Find(o => o != null);
    }

    /// <summary>Searches all active objects. Slower, but misses none.</summary>
    public static SceneObject? ForceFind(string guid) => Scenes.FindAll<GUIDTag>().Find(t => t.guid == guid)?.Object;
}
