using System.Numerics;

namespace Engine.Tests;

public sealed class RectTransformTests : EngineTest
{
    readonly RectTransform screen;

    public RectTransformTests()
    {
        screen = Rect("screen");
        screen.SizeDelta = new(1920, 1080);
    }

    static RectTransform Rect(string name, RectTransform? parent = null) => new SceneObject(name, parent?.Object, isInterface: true).Rect!;

    [Theory]
    [InlineData("center 0 0 200x100", -100, -50, 100, 50)]
    [InlineData("top 0 -220 160x80", -80, 240, 80, 320)]
    [InlineData("bottom-right -24 24 88x88", 848, -516, 936, -428)]
    [InlineData("fill", -960, -540, 960, 540)]
    [InlineData("fill 10 20 30 40", -950, -500, 930, 520)]
    [InlineData("row-top 24 -10 24 100", -936, 430, 936, 530)]
    [InlineData("column-right 20 -24 40 264", 672, -500, 936, 520)]
    [InlineData("anchors 0 0 .5 1 10 0 0 0", -950, -540, 0, 540)]
    public void A_place_written_as_text_positions_a_rectangle_in_its_parent(string place, float left, float bottom, float right, float top)
    {
        var rect = Rect("rect", screen);
        rect.Pivot = new(0.25f, 0.75f);     // the edge is what gets positioned, wherever the pivot is
        rect.Place(place);
        AssertCorners(rect, left, bottom, right, top);

        screen.Position = new(7, 5, 0);
        AssertCorners(rect, left + 7, bottom + 5, right + 7, top + 5);
    }

    [Theory]
    [InlineData("topp 0 0 1x1", "Did you mean top?")]
    [InlineData("top 0 0 160", "top X Y WIDTHxHEIGHT")]
    [InlineData("fill 1 two 3 4", "\"two\"")]
    public void The_error_for_an_invalid_rectangle_placement_shows_how_to_write_it(string place, string hint) =>
        Assert.Contains(hint, Assert.Throws<ContentException>(() => screen.Place(place)).Message);

    [Fact]
    public void A_stretched_child_resizes_with_its_parent_and_is_notified()
    {
        var panel = Rect("panel", screen);
        panel.Fill();
        var inner = Rect("inner", panel);
        inner.Place("row-bottom 10 0 10 50");
        var ear = inner.Object.AddComponent<Ear>();
        var fixedSize = Rect("fixed", panel).Object.AddComponent<Ear>();
        Assert.Equal(new(1900, 50), inner.Size);

        screen.SizeDelta = new(1000, 500);
        Assert.Equal(new(980, 50), inner.Size);
        AssertCorners(inner, -490, -250, 490, -200);
        Assert.Equal((1, 0), (ear.Heard, fixedSize.Heard));
    }

    [Fact]
    public void Offsets_and_world_position_can_be_set_and_a_new_parent_keeps_the_position()
    {
        var rect = Rect("rect", screen);
        rect.Place("top-left 10 -10 100x100");
        rect.OffsetMax = new(210, -10);
        AssertCorners(rect, -950, 430, -750, 530);

        rect.Position = new(1, 2, 3);
        Assert.Equal(new Vector3(1, 2, 3), rect.Position);

        var other = Rect("other", screen);
        other.Place("bottom-left 0 0 300x300");
        other.LocalScale = new(2);
        rect.SetParent(other);
        Assert.True(Vector3.Distance(new(1, 2, 3), rect.Position) < 1e-3f);
        AssertCorners(rect, -99, -48, 101, 52);
    }

    sealed class Ear : Component, IResizeListener
    {
        public int Heard;
        public void OnRectResized() => Heard++;
    }

    static void AssertCorners(RectTransform rect, float left, float bottom, float right, float top)
    {
        var corners = new Vector3[4];
        rect.GetWorldCorners(corners);
        var expected = new Vector2[] { new(left, bottom), new(left, top), new(right, top), new(right, bottom) };
        for (int i = 0; i < 4; i++)
            Assert.True(Vector2.Distance(expected[i], new(corners[i].X, corners[i].Y)) < 1e-3f,
                $"corner {i}: expected {expected[i]}, was {corners[i]}");
    }
}
