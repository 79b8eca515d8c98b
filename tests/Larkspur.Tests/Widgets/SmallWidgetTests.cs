using System.Numerics;
using Engine;
using Larkspur.Widgets;

namespace Larkspur.Tests.Widgets;

public sealed class SmallWidgetTests : LarkspurTest
{
    static T Add<T>(SceneObject to, params (string Field, object Value)[] fields) where T : Component, new()
    {
        bool wasActive = to.ActiveSelf;
        to.SetActive(false);
        var component = to.AddComponent<T>();
        foreach (var (field, value) in fields) AuthoredMembers.Of(typeof(T)).Get(field).Set(component, value);
        to.SetActive(wasActive);
        return component;
    }

    [Fact]
    public void Hints_are_shown_one_after_another_and_only_once()
    {
        var holder = new SceneObject("holder");
        List<SceneObject> hints = [new("one", holder), new("two", holder)];
        Preferences.SetInt("MiniFTUE_Shown_holder/one", 1);
        var screen = new SceneObject("screen");
        var ftue = Add<MiniFTUE>(screen, ("ftueHierarchy", holder), ("ftues", hints));
        Assert.Equal((true, false, true), (holder.ActiveSelf, hints[0].ActiveSelf, hints[1].ActiveSelf));
        ftue.MiniFTUEComplete();
        Assert.False(holder.ActiveSelf);
        Assert.Throws<InvalidOperationException>(ftue.MiniFTUEComplete);
        screen.SetActive(false);
        screen.SetActive(true);
        Assert.False(holder.ActiveSelf);
        Assert.Equal(1, Preferences.GetInt("MiniFTUE_Shown_holder/two"));
    }

    [Fact]
    public void Finding_an_object_by_its_tag_prefers_active_ones()
    {
        SceneObject first = new("first"), second = new("second");
        Add<GUIDTag>(first, ("guid", "door"));
        Add<GUIDTag>(second, ("guid", "door"));
        first.SetActive(false);
        Assert.Same(second, GUIDTag.Find("door"));
        second.SetActive(false);
        Assert.Same(first, GUIDTag.Find("door"));
        EngineObject.Destroy(first);
        Assert.Null(GUIDTag.Find("door"));
        second.SetActive(true);
        Assert.Same(second, GUIDTag.ForceFind("door"));
    }

    [Fact]
    public void A_full_screen_error_shows_only_the_latest_message_until_it_is_cleared()
    {
        FullScreenError.ShowErrorMessage("one");
        FullScreenError.ShowErrorMessage("two");
        Step();
        Assert.Single(Scenes.FindAll<FullScreenError>());
        Assert.Equal("two", Scenes.Find<Label>()!.Text);
        FullScreenError.ClearErrorMessage();
        Assert.Null(Scenes.Find<FullScreenError>());
        Assert.Null(FullScreenError.CurrentMessage);
    }

    [Fact]
    public void List_entries_shrink_towards_the_edges()
    {
        var view = new SceneObject("view", isInterface: true);
        view.Rect!.SetSize(new(400, 100));
        var content = new SceneObject("content", view, isInterface: true);
        content.Rect!.SetSize(new(400, 100));
        ScrollShrinkItem AddItem(float x)
        {
            var item = new SceneObject("item", content, isInterface: true);
            item.Rect!.AnchoredPosition = new(x, 0);
            return item.AddComponent<ScrollShrinkItem>();
        }
        ScrollShrinkItem middle = AddItem(0), near = AddItem(-150), outside = AddItem(300);
        view.SetActive(false);
        view.AddComponent<ScrollView>().Content = content.Rect;
        view.AddComponent<ScrollShrink>();
        view.SetActive(true);
        content.Rect.AnchoredPosition = default;
        Step();
        Assert.Equal((1, 0.5f, 0), (middle.Transform.LocalScale.X, near.Transform.LocalScale.X, outside.Transform.LocalScale.X));
    }

    [Fact]
    public void A_colour_variant_starts_with_its_first_colour()
    {
        var thing = new SceneObject("gem");
        thing.SetActive(false);
        var picture = thing.AddComponent<SpriteRenderer>();
        var variants = new ColorVariant.Variant[] { new() { myColor = new(1, 0, 0) }, new() { myColor = new(0, 1, 0) } };
        Add<SpriteRendererColorVariant>(thing, ("variants", variants));
        thing.SetActive(true);
        Assert.Equal(new Color(1, 0, 0), picture.Color);
    }

    [Theory]
    [InlineData(0, 1, 350)]
    [InlineData(0.5f, 3, 180)]
    [InlineData(2, 5, 10)]
    public void A_parent_constraint_blends_position_and_angles_linearly_by_its_weight(float weight, float x, float z)
    {
        SceneObject parent = new("parent"), target = new("target"), thing = new("thing", parent);
        (parent.Transform.Position, parent.Transform.Angles) = (new(1, 0, 0), new(0, 0, 350));
        (target.Transform.Position, target.Transform.Angles) = (new(5, 0, 0), new(0, 0, 10));
        Add<LK_ParentConstraint>(thing, ("weight", weight), ("targetParent", target.Transform));
        Step();
        Assert.Equal(x, thing.Transform.Position.X, 3);
        Assert.Equal(z, thing.Transform.Angles.Z, 2);
    }

    [Fact]
    public void A_looped_line_passes_through_all_children_and_back_to_the_first()
    {
        var line = new SceneObject("line");
        var renderer = line.AddComponent<LineRenderer>();
        for (int i = 1; i <= 3; i++) new SceneObject("point", line).Transform.LocalPosition = new(i, 0, 0);
        Add<StraightLine>(line, ("loop", true));
        Assert.Equal([1, 2, 3, 1], renderer.Points.Select(p => p.X));
    }

    [Fact]
    public void Scrolling_textures_wrap_around()
    {
        var water = new SceneObject("water");
        var picture = water.AddComponent<SpriteRenderer>();
        var scrolling = Add<ScrollingUVs>(water, ("speed", new Vector2(0.5f, 0)));
        Step(12);
        Assert.Equal(new Vector2(0.5f, 0), scrolling.offset);
        Assert.Equal(0.5f, picture.Material!.GetFloat("_OffsetX"));
        Add<ScrollingUVs>(new SceneObject("nothing"));
        Assert.Contains(Log, l => l.Kind == LogKind.Error && l.Message.Contains("nothing"));
    }

    [Fact]
    public void A_background_covers_the_screen()
    {
        var camera = new SceneObject("camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        camera.OrthographicSize = 5;
        var picture = new SceneObject("picture");
        Add<ScaleFillScreen>(picture, ("ReferenceResolution", new Vector2(1000, 1000)), ("ReferencePixelsPerInch", 100f));
        Assert.Equal(Screen.Aspect + 0.01f, picture.Transform.LocalScale.X, 4);
    }
}
