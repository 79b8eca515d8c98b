using System.Numerics;

namespace Engine;

/// <summary>Catches the pointer in its object's rectangle without drawing anything.</summary>
[NeedsRect]
public sealed class HitArea : Component, IHitTarget
{
    public bool IsHit(Vector2 point) => Object.Rect is { } rect && rect.Rect.Contains(point);
}
