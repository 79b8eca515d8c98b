using System.Numerics;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Spins its object, smoothly or in whole steps.</summary>
public sealed class RotatorUtility : Component
{
    public enum RotationSpace { World, Self }

    /// <summary>Degrees per second.</summary>
    public float speed;

    /// <summary>How much of the angle is applied to each axis.</summary>
    public Vector3 vector = Vector3.UnitZ;
    public bool randomOffset;
    public RotationSpace space = RotationSpace.Self;
    public bool snapping;

    /// <summary>Degrees per step.</summary>
    public int snapAngle;
    float snapAngleStorage;

    protected override void Start()
    {
        if (randomOffset) Turn(Chance.Range(0, 360), RotationSpace.Self);
    }

    protected override void Update()
    {
        float angle = speed * Clock.DeltaTime;
        if (snapping)
        {
            snapAngleStorage += angle;
            bool isDue = snapAngleStorage >= snapAngle;
            if (isDue) snapAngleStorage -= snapAngle;
            angle = isDue ? snapAngle : 0;
        }
        if (angle != 0) Turn(angle, space);
    }

    void Turn(float angle, RotationSpace around)
    {
        var turn = vector * angle;
        if (around == RotationSpace.World) Transform.Angles += turn;
        // Seen from a mirrored object, its own axis points the other way.
        else Transform.LocalAngles += Transform.LocalAngles.Y is > 90 and < 270 ? turn with { Z = -turn.Z } : turn;
    }
}
