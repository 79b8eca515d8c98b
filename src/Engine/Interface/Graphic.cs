using System.Numerics;

namespace Engine;

/// <summary>Something that fills its rectangle on a canvas.</summary>
[NeedsRect]
public abstract class Graphic : Visual, IHitTarget
{
    /// <summary>If false, the pointer reaches whatever is behind.</summary>
    public bool CatchesPointer = true;

    /// <summary>Widens (or, when negative, narrows) what the pointer can touch, so that small things are easy to press.</summary>
    public float HitMargin;

    protected Rectangle Area => Object.Rect is { } rect ? rect.Rect : default;

    public override Rectangle? LocalBounds => Area;

    public virtual bool IsHit(Vector2 point) => CatchesPointer && Area.Inflate(HitMargin).Contains(point);
}

/// <summary>Catches the pointer in its object's rectangle without drawing anything.</summary>
[NeedsRect]
public sealed class HitArea : Component, IHitTarget
{
    public bool IsHit(Vector2 point) => Object.Rect is { } rect && rect.Rect.Contains(point);
}

/// <summary>A component that the pointer can hit. The object hit handles the event, or else its nearest ancestor that can.</summary>
public interface IHitTarget
{
    /// <param name="point">In the object's own space.</param>
    bool IsHit(Vector2 point);
}

/// <summary>Marks component classes that need an interface rectangle, so that templates give their object one.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class NeedsRectAttribute : Attribute;
