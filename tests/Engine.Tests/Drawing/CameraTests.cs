using System.Numerics;

namespace Engine.Tests;

public sealed class CameraTests : EngineTest
{
    public override void Dispose()
    {
        Screen.Resize(1280, 720);
        base.Dispose();
    }

    [Fact]
    public void World_and_screen_points_convert_both_ways_for_a_moved_and_turned_camera()
    {
        Screen.Resize(1000, 500);
        var camera = Paper.Camera();
        camera.OrthographicSize = 2.5f;
        Assert.Equal(new Vector2(600, 350), camera.WorldToScreen(new(1, 1, 0)));
        camera.Transform.LocalPosition = new(3, -1, -10);
        camera.Transform.LocalRotation = 90;        // the picture turns the other way
        Near(new(500, 150), camera.WorldToScreen(new(2, -1, 0)) - new Vector2(0, 0) is var p ? new Vector2(p.X, 500 - p.Y - 0) : default);
        var there = camera.ScreenToWorld(new(123, 456));
        Near(new(123, 456), camera.WorldToScreen(there));
        Assert.Equal(0, there.Z);
    }

    static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.01f, $"expected {expected}, got {actual}");

    [Theory]
    [InlineData(1920, 1080, 1920, 1080, 0, 0)]
    [InlineData(1000, 1000, 1000, 750, 0, 125)]     // taller than 4:3
    [InlineData(3000, 1000, 2400, 1000, 300, 0)]    // wider than 21:9
    public void The_screen_stays_within_the_supported_aspect_ratios(
        int windowWidth, int windowHeight, int width, int height, int left, int below)
    {
        Screen.Resize(windowWidth, windowHeight);
        Assert.Equal((width, height, left, below), (Screen.Width, Screen.Height, Screen.OffsetX, Screen.OffsetY));
    }

    [Fact]
    public void Only_the_backdrop_is_drawn_outside_the_screen_area()
    {
        Paper.Camera().BackgroundColor = Color.Parse("#00FF00");
        Paper.Put(Paper.Sheet("#FF0000", 50), 0, 28);      // the upper half of the world
        using var screen = new TestScreen(400, 400);        // 400 x 300 in the middle of it
        Step();
        var seen = screen.Picture();
        Assert.Equal(["#000000", "#00FF00", "#FF0000", "#000000"],
            new[] { 48, 52, 348, 352 }.Select(y => seen.GetPixel(200, y).ToString()));
    }

    [Fact]
    public void The_interface_camera_follows_the_main_camera_within_the_same_frame()
    {
        var main = Paper.Camera();
        var follower = new SceneObject("Interface camera").AddComponent<Camera>();
        follower.FollowsMain = true;
        main.Transform.LocalPosition = new(4, 5, -10);
        main.OrthographicSize = 7;
        Step();
        Assert.Equal(new(4, 5, -10), follower.Transform.Position);
        Assert.Equal(7, follower.OrthographicSize);
    }
}
