using System.Collections;

namespace Engine;

/// <summary>
/// A piece of behaviour on a scene object. Override only the callbacks you need: the loop calls no others. They are called in this
/// order: <see cref="Awake"/>, <see cref="OnEnable"/>, <see cref="Start"/> before the first <see cref="Update"/>,
/// <see cref="OnDisable"/>, <see cref="OnDestroy"/>.
/// </summary>
public abstract class Component : EngineObject
{
    bool enabled = true;
    CancellationTokenSource? lifetime;

    /// <summary>The object that this component is attached to. Never null while the component lives.</summary>
    [NotAuthored] public SceneObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    public override string Name { get => Object is null ? "" : Object.Name; set => Object.Name = value; }

    /// <summary>Whether the component itself is enabled; it only works while its object is active as well.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            if (Object is { IsDestroyed: false }) ComponentLife.Refresh(this);
        }
    }

    public bool IsActiveAndEnabled => IsOn;

    /// <summary>Cancelled when the component is destroyed, for waits and listeners that end with it.</summary>
    [NotAuthored] public CancellationToken Lifetime => IsDestroyed ? new(canceled: true) : (lifetime ??= new()).Token;

    internal bool IsAwake, IsOn, IsStarted;
    internal int WakeOrder;

    protected internal virtual void Awake() { }
    protected internal virtual void OnEnable() { }
    protected internal virtual void Start() { }
    protected internal virtual void Update() { }
    protected internal virtual void LateUpdate() { }
    protected internal virtual void OnDisable() { }
    protected internal virtual void OnDestroy() { }
    protected internal virtual void OnApplicationFocus(bool hasFocus) { }
    protected internal virtual void OnApplicationQuit() { }

    public T? GetComponent<T>() where T : class => Object.GetComponent<T>();
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class => Object.GetComponentInChildren<T>(includeInactive);
    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class => Object.GetComponentInParent<T>(includeInactive);
    public List<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class =>
        Object.GetComponentsInChildren<T>(includeInactive);

    /// <summary>Runs a routine that ends when this component is destroyed or its object is deactivated.</summary>
    public Routine StartRoutine(IEnumerator steps) => Routine.Start(this, steps);

    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines() => Routine.StopAllOf(this);

    /// <summary>
    /// The same wait, but it also ends, without an exception, when the component is destroyed, so that nobody waits for ever.
    /// </summary>
    public async Task WhileAlive(Task wait)
    {
        if (!wait.IsCompleted)
        {
            var over = new Pledge();
            using var registration = Lifetime.Register(() => over.Keep());
            wait.GetAwaiter().OnCompleted(() => over.Keep());
            await over.Task;
        }
        if (wait.IsCompleted) await wait;       // passes its exception on to the caller
    }

    private protected override void DestroyNow() => Object.RemoveComponent(this);

    internal void MarkDestroyed()
    {
        IsDestroyed = true;
        try { lifetime?.Cancel(); }
        // A failing callback doesn't keep the component from being destroyed.
        catch (AggregateException failures) { EngineLog.Exception(failures, this); }
    }
}

public static class ComponentExtensions
{
    /// <summary>Copies the object that this component is attached to, and returns the copy's counterpart of this component.</summary>
    /// <inheritdoc cref="SceneObject.Instantiate"/>
    public static T Instantiate<T>(this T original, SceneObject? parent = null, bool inactive = false) where T : Component
    {
        int place = original.Object.Components.TakeWhile(c => !ReferenceEquals(c, original)).Count();
        return (T)original.Object.Instantiate(parent, inactive).Components[place];
    }
}

/// <summary>Runs a component class before (negative) or after all others in each per-frame callback.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
