using System.Numerics;
using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class RotatorUtilityTests : LarkspurTest
{
    /// <summary>Objects are mirrored by turning them 180° around y; what counts is how far their top end moves to the left.</summary>
    [Theory]
    [InlineData(RotatorUtility.RotationSpace.World, 0, 0, -1)]
    [InlineData(RotatorUtility.RotationSpace.World, 180, 0, -1)]
    [InlineData(RotatorUtility.RotationSpace.World, 0, 180, -1)]
    [InlineData(RotatorUtility.RotationSpace.Self, 0, 0, -1)]
    [InlineData(RotatorUtility.RotationSpace.Self, 180, 0, 1)]
    [InlineData(RotatorUtility.RotationSpace.Self, 0, 180, 1)]
    [InlineData(RotatorUtility.RotationSpace.Self, 180, 180, -1)]
    public void Mirroring_reverses_a_rotation_in_local_space_but_not_in_world_space(
        RotatorUtility.RotationSpace space, float parent, float own, float expected)
    {
        var above = new SceneObject("Above");
        above.Transform.LocalAngles = new(0, parent, 0);
        var thing = new SceneObject("Thing", above);
        thing.Transform.LocalAngles = new(0, own, 0);
        var rotator = thing.AddComponent<RotatorUtility>();
        rotator.speed = 90;
        rotator.space = space;
        Step(seconds: 1);
        Assert.Equal(expected, thing.Transform.TransformPoint(Vector3.UnitY).X, 0.001f);
    }

    [Fact]
    public void A_snapping_rotator_turns_one_step_per_frame_and_carries_over_the_rest()
    {
        var rotator = new SceneObject("Thing").AddComponent<RotatorUtility>();
        (rotator.speed, rotator.snapping, rotator.snapAngle) = (200, true, 90);
        Step(seconds: 1);
        Assert.Equal(90, rotator.Transform.LocalRotation);
        rotator.speed = 0;
        Step(2);
        Assert.Equal(180, rotator.Transform.LocalRotation);
    }
}
