using System.Numerics;

namespace Engine;

public partial class Transform
{
    /// <summary>
    /// World turn around x, y and z, each from 0 to below 360 degrees. Everything stands in the plane of the screen but for
    /// mirrored things, which turn by 180 around y: below those, turns in the plane count the other way.
    /// </summary>
    public Vector3 Angles
    {
        get
        {
            var angles = localAngles;
            if (Parent?.Angles is { } above) angles = new(angles.X, angles.Y + above.Y, above.Z + (IsMirrored(above) ? -angles.Z : angles.Z));
            return new(Wrap(angles.X), Wrap(angles.Y), Wrap(angles.Z));
        }
        set
        {
            if (Parent?.Angles is { } above) value = new(value.X, value.Y - above.Y, IsMirrored(above) ? above.Z - value.Z : value.Z - above.Z);
            LocalAngles = value;
        }
    }

    static bool IsMirrored(Vector3 angles) => angles.Y is > 90 and < 270;

    static float Wrap(float degrees)
    {
        float rest = degrees % 360;
        return rest < 0 ? rest + 360 : rest;
    }
}
