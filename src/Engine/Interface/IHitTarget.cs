using System.Numerics;

namespace Engine;

/// <summary>A component that the pointer can touch. What it touches answers, or else the nearest object above that does.</summary>
public interface IHitTarget
{
    /// <param name="point">In the object's own space.</param>
    bool IsHit(Vector2 point);
}
