namespace Engine;

/// <summary>
/// Base of everything that can be destroyed while somebody still refers to it: scene objects, components and settings
/// assets. A destroyed object equals null from that moment on. Only <c>==</c> and <c>!=</c> see this, so write
/// <c>thing.OrNull()?.Hide()</c> where <c>?.</c> or <c>??</c> is wanted.
/// </summary>
public abstract class EngineObject
{
    static int lastId;

    /// <summary>Identifies this object for the length of the run.</summary>
    [NotAuthored] public readonly int InstanceId = Interlocked.Increment(ref lastId);

    [NotAuthored] public virtual string Name { get; set; } = "";

    public bool IsDestroyed { get; private protected set; }

    public static bool operator ==(EngineObject? left, EngineObject? right) =>
        ReferenceEquals(left, right) || (left is null or { IsDestroyed: true } && right is null or { IsDestroyed: true });

    public static bool operator !=(EngineObject? left, EngineObject? right) => !(left == right);

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => InstanceId;

    public override string ToString() => IsDestroyed ? $"{Name} (destroyed {GetType().Name})" : $"{Name} ({GetType().Name})";

    /// <summary>Destroys the object at once; destroying nothing, or the same object twice, does nothing.</summary>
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

    /// <summary>The place, or null when it is missing or its object destroyed.</summary>
    public static Transform? OrNull(this Transform? place) => place is { Object.IsDestroyed: false } ? place : null;
}
