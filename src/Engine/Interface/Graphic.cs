using System.Numerics;

namespace Engine;

/// <summary>Something that fills its rectangle on a canvas.</summary>
[NeedsRect]
public abstract class Graphic : Visual, IHitTarget
{
    /// <summary>False lets the pointer through to what lies behind.</summary>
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

/// <summary>A component that the pointer can touch. What it touches answers, or else the nearest object above that does.</summary>
public interface IHitTarget
{
    /// <param name="point">In the object's own space.</param>
    bool IsHit(Vector2 point);
}

/// <summary>Marks component classes that stand on a rectangle of the interface, so that templates make one for their object.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class NeedsRectAttribute : Attribute;
