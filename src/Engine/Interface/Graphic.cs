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
