using System.Numerics;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Spins its object, smoothly or in whole steps.</summary>
public sealed class RotatorUtility : Component
{
    public enum RotationSpace { World, Self }

    /// <summary>Degrees a second.</summary>
    public float speed;

    /// <summary>How much of the angle goes to each axis.</summary>
    public Vector3 vector = Vector3.UnitZ;
    public bool randomOffset;
    public RotationSpace space = RotationSpace.Self;
    public bool snapping;

    /// <summary>Degrees a step.</summary>
    public int snapAngle;
    float snapAngleStorage;

    protected override void Start()
    {
        if (randomOffset) Turn(Chance.Range(0, 360));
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
        if (angle != 0) Turn(angle);
    }

    /// <summary>In the plane of the screen, turning in world space and around the object's own axis come to the same.</summary>
    void Turn(float angle) => Transform.LocalAngles += vector * angle;
}
