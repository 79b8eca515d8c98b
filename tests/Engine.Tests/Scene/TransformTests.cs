using System.Numerics;

namespace Engine.Tests;

public sealed class TransformTests : EngineTest
{
    [Fact]
    public void World_placement_follows_the_parent_and_survives_a_change_of_parent()
    {
        var parent = new SceneObject("parent").Transform;
        var child = new SceneObject("child", parent.Object).Transform;
        child.LocalPosition = new(1, 0, 0);
        Assert.Equal(new Vector3(1, 0, 0), child.Position);

        parent.LocalPosition = new(10, 5, 0);
        parent.LocalRotation = 90;
        parent.LocalScale = new(2, 2, 1);
        AssertNear(new(10, 7, 0), child.Position);
        Assert.Equal(90, child.Rotation, 3);

        child.SetParent(null);
        AssertNear(new(10, 7, 0), child.LocalPosition);
        AssertNear(new(2, 2, 1), child.LocalScale);
        Assert.Equal(90, child.LocalRotation, 3);

        child.SetParent(parent, keepWorldPlacement: false);
        AssertNear(new(-4, 25, 0), child.Position);
    }

    [Fact]
    public void An_object_keeps_its_world_orientation_under_a_mirrored_parent()
    {
        var parent = new SceneObject("parent").Transform;
        parent.LocalAngles = new(0, 180, 0);
        var child = new SceneObject("child").Transform;
        child.LocalRotation = 30;
        var tip = child.TransformPoint(Vector3.UnitX);
        child.SetParent(parent);
        AssertNear(tip, child.TransformPoint(Vector3.UnitX));
    }

    [Theory]
    [InlineData(0, 0, 30, 10)]
    [InlineData(0, 0, 350, 20)]
    [InlineData(0, 180, 30, 10)]
    [InlineData(180, 180, 30, 10)]
    public void World_angles_under_a_parent_match_those_of_an_unparented_object(float y, float parentY, float parentZ, float z)
    {
        var parent = new SceneObject("parent").Transform;
        parent.LocalAngles = new(0, parentY, parentZ);
        var child = new SceneObject("child", parent.Object).Transform;
        var alone = new SceneObject("alone").Transform;
        child.Angles = alone.LocalAngles = new(0, y, z);
        Assert.Equal(alone.LocalAngles, child.Angles);
        AssertNear(alone.TransformPoint(new(1, 2, 0)), child.TransformPoint(new(1, 2, 0)));
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"expected {expected}, was {actual}");
}
