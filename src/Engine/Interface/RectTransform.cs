namespace Engine;

/// <summary>A rectangle of the interface, anchored to its parent's.</summary>
public sealed class RectTransform : Transform
{
    internal RectTransform(SceneObject owner) : base(owner) { }
}
