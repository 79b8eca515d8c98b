using System.Numerics;

namespace Engine;

/// <summary>One live particle. Whoever reads a system's particles may change them in place.</summary>
public struct Particle
{
    /// <summary>In the system's space: the world's or its object's own.</summary>
    public Vector3 Position;

    /// <summary>Units a second.</summary>
    public Vector3 Velocity;

    public float StartLifetime, RemainingLifetime;

    /// <summary>Length of the longer side, before any change over life.</summary>
    public float Size;

    /// <summary>Degrees counter-clockwise, and how many more each second.</summary>
    public float Rotation, Spin;

    public Color Color;

    /// <summary>Which of the system's pictures it shows first.</summary>
    public int Frame;

    /// <summary>From 0 at its birth to 1 at its end.</summary>
    public readonly float Age => StartLifetime > 0 ? Math.Clamp(1 - RemainingLifetime / StartLifetime, 0, 1) : 1;
}
