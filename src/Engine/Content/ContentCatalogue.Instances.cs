namespace Engine;

public static partial class ContentCatalogue
{
    static readonly Dictionary<SceneObject, object> instances = [];

    /// <summary>Loads a template and puts a copy of it below <paramref name="parent"/>, or at the root of the scene. Its components wake inside this call.</summary>
    public static async Task<SceneObject> InstantiateAsync(string key, SceneObject? parent = null, CancellationToken cancel = default)
    {
        var template = await LoadAsync<SceneObject>(key, cancel);
        ReleaseDestroyedInstances();
        var instance = template.Instantiate(parent);
        instances[instance] = template;
        return instance;
    }

    /// <summary>Destroys a copy made by <see cref="InstantiateAsync"/> and releases its template. False, and nothing happens, for any other object.</summary>
    public static bool ReleaseInstance(SceneObject? instance)
    {
        if (instance is null || !instances.Remove(instance, out var template)) return false;
        EngineObject.Destroy(instance);
        Release(template);
        return true;
    }

    static void ReleaseDestroyedInstances()
    {
        foreach (var (instance, template) in instances)
            if (instance.IsDestroyed && instances.Remove(instance)) Release(template);
    }
}
