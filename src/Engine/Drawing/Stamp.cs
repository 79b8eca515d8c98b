using System.Numerics;

namespace Engine;

/// <summary>One of many copies of a sprite: its centre, size, turn in degrees counter-clockwise, and colour.</summary>
public readonly record struct Stamp(Vector2 Position, Vector2 Size, float Rotation, Color Color);
