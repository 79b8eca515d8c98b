using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Keeps copies of one template for reuse, inactive while they aren't needed.</summary>
public sealed class SceneObjectRecycler(SceneObject? template, Transform? parent)
{
    readonly Stack<SceneObject> storedSceneObjects = new();
    readonly List<SceneObject> liveSceneObjects = [];

    public bool IsValid => template != null && parent.OrNull() != null;

    public bool AnyActive => liveSceneObjects.Exists(o => o != null);

    /// <summary>Returns an active copy, reused or new.</summary>
    public SceneObject GetNew()
    {
        SceneObject? instance = null;
        // Stored copies may have been destroyed with their parents.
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

/// <summary>Returns its object to a pool, or destroys it, once its particles and those of its children have died.</summary>
public sealed class ParticleEffectRecycler : BaseBehaviour
{
    SceneObjectRecycler? recycler;
    ParticleSystem? currentParticleSystem;

    public void SetRecycler(SceneObjectRecycler? recycler) => this.recycler = recycler;

    protected override void Start()
    {
        base.Start();
        currentParticleSystem = GetComponent<ParticleSystem>();
    }

    protected override void Update()
    {
        if (currentParticleSystem == null || currentParticleSystem.IsAlive()) return;
        if (recycler is null) Destroy(Object); else recycler.Release(Object);
    }
}

/// <summary>Plays and stops particles by the names of their objects; called by animation and button events.</summary>
public sealed class PlayParticleEffect : Component
{
    [Authored] ParticleSystem[] targets = [];

    public void PlayEffect(string name) => ForEach(name, static t => t.Play());

    public void StopEffect(string name) => ForEach(name, static t => t.Stop());

    public void PlayAll() => ForEach(null, static t => t.Play());

    public void StopAll() => ForEach(null, static t => t.Stop());

    void ForEach(string? name, Action<ParticleSystem> action)
    {
        foreach (var target in targets)
            if (target != null && (name is null || target.Name == name)) action(target);
    }
}
