using System.Numerics;
using Engine;
using Larkspur.Widgets;

namespace Larkspur.Tests.Widgets;

public sealed class PinchZoomTests : LarkspurTest
{
    readonly PinchZoom rig;

    public PinchZoomTests()
    {
        var thing = new SceneObject("rig");
        thing.SetActive(false);
        var camera = thing.AddComponent<Camera>();
        camera.OrthographicSize = 20;
        rig = thing.AddComponent<PinchZoom>();
        Set("childCamera", camera);
        Set("panPlane", PinchZoom.PanPlanes.LocalXYRelative);
        thing.SetActive(true);
        Step();
    }

    void Set(string field, object value) => AuthoredMembers.Of(typeof(PinchZoom)).Get(field).Set(rig, value);

    /// <summary>Converts world units into pixels of a drag.</summary>
    float Pixels(float units) => units * Screen.Height / (2 * rig.CurrentZoom);

    void Drag(float unitsPerFrame, int frames)
    {
        InputFeed.MovePointer(new(900, 100));
        InputFeed.PressPointer();
        Step(2);
        for (int i = 1; i <= frames; i++)
        {
            InputFeed.MovePointer(new(900 - Pixels(unitsPerFrame) * i, 100));
            Step();
        }
        InputFeed.ReleasePointer();
        Step();
    }

    [Fact]
    public void A_dragged_view_follows_the_mouse_and_glides_on()
    {
        Drag(1, 4);
        Assert.Equal(4, rig.Transform.Position.X, 3);
        Step();
        // The drag's first frame, without any movement, counts too: 4 units in 5 frames.
        Assert.Equal(4 + 0.8f * 0.85f, rig.Transform.Position.X, 3);
        Step(60);
        float rest = rig.Transform.Position.X;
        Step(5);
        Assert.Equal(rest, rig.Transform.Position.X);
    }

    [Fact]
    public void The_view_stays_within_its_limits_and_does_not_move_while_blocked()
    {
        rig.SetCameraLimits(new() { left = 0, right = 2, top = float.MinValue, bottom = float.MaxValue });
        Drag(1, 6);
        Step(20);
        Assert.Equal(2, rig.Transform.Position.X);
        var blocker = new SceneObject("popup");
        blocker.AddComponent<PinchZoomLock>();
        Drag(-1, 2);
        Assert.Equal(2, rig.Transform.Position.X);
        EngineObject.Destroy(blocker);
        rig.UnblockInput();
        Assert.Equal(0, rig.inputBlockers);
    }

    [Fact]
    public void Pinching_zooms_by_the_change_in_finger_distance_and_ignores_touching_fingers()
    {
        void Pinch(float half)
        {
            InputFeed.MoveTouch(1, new(600 - half, 300));
            InputFeed.MoveTouch(2, new(600 + half, 300));
            Step();
        }
        rig.CurrentZoom = 28;
        InputFeed.BeginTouch(1, new(550, 300));
        InputFeed.BeginTouch(2, new(650, 300));
        Step();
        Pinch(50);
        Pinch(100);
        Assert.Equal(14, rig.CurrentZoom, 3);
        Pinch(0);
        Assert.Equal(14, rig.CurrentZoom, 3);
        Pinch(50);
        Assert.Equal(28, rig.CurrentZoom, 3);
    }

    [Fact]
    public void The_view_can_snap_to_a_place_and_restore_its_previous_zoom()
    {
        rig.StartSnappingTo(new Vector3(3, 2, 0), 15);
        for (int i = 0; i < 100 && rig.IsSnapping(); i++) Step();
        Assert.False(rig.IsSnapping());
        Assert.Equal(15, rig.CurrentZoom);
        Assert.InRange(Vector3.Distance(rig.Transform.Position, new(3, 2, 0)), 0, 2);
        rig.RestorePreSnapZoom(null);
        Step(10);
        Assert.Equal(20, rig.CurrentZoom);
        rig.RestorePreSnapZoom(null);
        Assert.False(rig.IsSnapping());
    }
}
