namespace Engine;

/// <summary>The keys of one field.</summary>
abstract class ClipTrack(ClipTarget target)
{
    public ClipTarget Target { get; } = target;

    /// <summary>Ties the track to an animator's objects and remembers the field's present value.</summary>
    public abstract BoundTrack Bind(SceneObject at);
}
