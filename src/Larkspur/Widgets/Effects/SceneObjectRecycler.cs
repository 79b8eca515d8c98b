using Engine;

namespace Larkspur.Widgets;

/// <summary>Keeps copies of one template for use again, switched off while nobody needs them.</summary>
public sealed class SceneObjectRecycler(SceneObject? template, Transform? parent)
{
    readonly Stack<SceneObject> storedSceneObjects = new();
    readonly List<SceneObject> liveSceneObjects = [];

    public bool IsValid => template != null && parent.OrNull() != null;

    public bool AnyActive => liveSceneObjects.Exists(o => o != null);

    /// <summary>An active copy, used before or new.</summary>
    public SceneObject GetNew()
    {
        SceneObject? instance = null;
        // Stored copies may have been destroyed with what they lay below.
        while (instance == null && storedSceneObjects.TryPop(out var stored)) instance = stored;
        if (instance == null)
        {
            if (template == null) throw new InvalidOperationException("The template of this recycler is missing.");
            instance = template.Instantiate(parent.OrNull()?.Object, inactive: true);
        }
        liveSceneObjects.Add(instance);
        instance.SetActive(true);
        return instance;
    }

    /// <summary>Takes a copy back. Releasing one twice, or a destroyed one, does nothing.</summary>
    public void Release(SceneObject? instance)
    {
        if (instance == null) return;
        instance.SetActive(false);
        liveSceneObjects.Remove(instance);
        if (!storedSceneObjects.Contains(instance)) storedSceneObjects.Push(instance);
    }

    public void ReleaseAll()
    {
        foreach (var instance in liveSceneObjects.ToArray()) Release(instance);
        liveSceneObjects.Clear();
    }

    public void DestroyAll()
    {
        var all = liveSceneObjects.Concat(storedSceneObjects).ToArray();
        liveSceneObjects.Clear();
        storedSceneObjects.Clear();
        foreach (var instance in all) EngineObject.Destroy(instance);
    }

    public bool Owns(SceneObject instance) => liveSceneObjects.Contains(instance) || storedSceneObjects.Contains(instance);
}
