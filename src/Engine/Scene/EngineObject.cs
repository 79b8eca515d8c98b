namespace Engine;

/// <summary>
/// Base of everything that can be destroyed while still referenced: scene objects, components and settings assets. A destroyed object
/// equals null, but only <c>==</c> and <c>!=</c> know this, so write <c>thing.OrNull()?.Hide()</c> to use <c>?.</c> or <c>??</c>.
/// </summary>
public abstract class EngineObject
{
    static int lastId;

    /// <summary>Identifies this object during this run.</summary>
    [NotAuthored] public readonly int InstanceId = Interlocked.Increment(ref lastId);

    [NotAuthored] public virtual string Name { get; set; } = "";

    public bool IsDestroyed { get; private protected set; }

    public static bool operator ==(EngineObject? left, EngineObject? right) =>
        ReferenceEquals(left, right) || (left is null or { IsDestroyed: true } && right is null or { IsDestroyed: true });

    public static bool operator !=(EngineObject? left, EngineObject? right) => !(left == right);

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => InstanceId;

    public override string ToString() => IsDestroyed ? $"{Name} (destroyed {GetType().Name})" : $"{Name} ({GetType().Name})";

    /// <summary>Destroys the object at once. Null and destroyed objects are ignored.</summary>
    public static void Destroy(EngineObject? target)
    {
        if (target is { IsDestroyed: false }) target.DestroyNow();
    }

    private protected abstract void DestroyNow();
}

public static class EngineObjectExtensions
{
    /// <summary>The object, or a real null when it is missing or destroyed, for use with <c>?.</c> and <c>??</c>.</summary>
    public static T? OrNull<T>(this T? target) where T : EngineObject => target is { IsDestroyed: false } ? target : null;

    /// <summary>The transform, or null if it is missing or its object is destroyed.</summary>
    public static Transform? OrNull(this Transform? place) => place is { Object.IsDestroyed: false } ? place : null;
}
